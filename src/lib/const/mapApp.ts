import apple from '@/assets/images/map_app_apple.svg'
import autonavi from '@/assets/images/map_app_autonavi.svg'
import baidu from '@/assets/images/map_app_baidu.svg'
import tencent from '@/assets/images/map_app_tencent.svg'

/** A map app on the phone that can show the way to a customer. */
export interface MapApp {
  name: string
  key: string
  value: string
  logo: string
  /** Address of the app in the App Store. */
  app_open_url: string
  /** Name of the Android package; empty if there is none. */
  app_pname: string
  /** Address scheme that opens the app on iOS. */
  app_scheme: string
}

const app = (
  key: string,
  name: string,
  logo: string,
  page: string,
  app_pname: string,
  app_scheme: string,
): MapApp => ({
  name,
  key,
  value: key,
  logo,
  app_open_url: `itms-apps://apps.apple.com/cn/app/${page}?l=zh`,
  app_pname,
  app_scheme,
})

export const MAP_APP_MAPS: Record<string, MapApp> = {
  autonavi: app(
    'autonavi',
    '高德地图',
    autonavi,
    '高德地图/id461703208',
    'com.autonavi.minimap',
    'iosamap://',
  ),
  baidu: app('baidu', '百度地图', baidu, '百度地图/id452186370', 'com.baidu.BaiduMap', 'baidumap://'),
  tencent: app('tencent', '腾讯地图', tencent, '腾讯地图/id481623196', 'com.tencent.map', 'qqmap://'),
  apple: app('apple', '苹果地图', apple, '地图/id915056765', '', 'https://maps.apple.com/'),
}
