import { encodeText } from '@/utils/link'

/** A place in GCJ-02, the coordinates that all map apps in China understand. */
export interface Destination {
  name: string
  lng: number | string
  lat: number | string
}

interface Addresses {
  /** Opens the map app; some apps need another address on Android. */
  app: string
  android?: string
  /** Web page that shows the way if the app is missing. */
  web: string
}

const ways: Record<string, (place: Destination) => Addresses> = {
  autonavi: ({ name, lng, lat }) => {
    const place = `dlat=${lat}&dlon=${lng}&dname=${name}&dev=0&t=3`
    return {
      app: `iosamap://path?sourceApplication=quelvor&${place}`,
      android: `amapuri://route/plan/?sourceApplication=quelvor&${place}`,
      web: `https://uri.amap.com/navigation?to=${lng},${lat},${name}&mode=ride&src=quelvor`,
    }
  },
  baidu: ({ name, lng, lat }) => ({
    app: `baidumap://map/direction?destination=name:${name}|latlng:${lat},${lng}&coord_type=gcj02&mode=riding&src=quelvor`,
    web: `https://api.map.baidu.com/marker?location=${lat},${lng}&title=${name}&content=${name}&coord_type=gcj02&output=html&src=quelvor`,
  }),
  tencent: ({ name, lng, lat }) => ({
    app: `qqmap://map/routeplan?type=bike&to=${name}&tocoord=${lat},${lng}&referer=quelvor`,
    web: `https://apis.map.qq.com/uri/v1/routeplan?type=drive&to=${name}&tocoord=${lat},${lng}&referer=quelvor`,
  }),
  apple: ({ lng, lat }) => {
    const web = `https://maps.apple.com/?daddr=${lat},${lng}`
    return { app: web, web }
  },
}

/** The addresses at which a map app, or its web page, shows the way to a place. */
export const routeTo = (app: string, { name, ...place }: Destination) =>
  ways[app]!({ ...place, name: encodeText(name) })
