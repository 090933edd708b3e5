/*
 * Answers the client's start-up call with the parts it names, such as the version, messages, order
 * filters and shops. Each part is a function of merchant and account that returns an object with
 * its own keys, and the reply is all of these merged. Values in `world.appIndex` are then laid
 * over the result, so a running demo can change what clients see.
 */
import type { AccountInfo } from '@/types/account'
import type { AppIndex } from '@/types/app'
import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import { isFor, pendingMessages } from '../seed/messages'
import { cities } from '../seed/places'
import { cancelReasons } from '../seed/reasons'
import { orNone } from '../reply'
import { accessShops } from '../rights'
import { area } from '../service'
import { settingStamp } from '../setting'
import { onlineName, setUpOf } from '../shops'
import type { Merchant } from '../world'

const version = {
  version: '6.8.9',
  update_type: 1,
  update_source: 'package',
  force_update: 0,
  content: '',
} as const

export default area(({ main }, world) => {
  /** The parts of the reply of "/app/index/". Callers name the ones that they need in `_q`. */
  const parts: Record<string, (merchant: Merchant, account: AccountInfo) => AppIndex> = {
    // The key is present although its value is undefined: the `in` test below then lets a value
    // from `world.appIndex` through. The same goes for `pop`.
    notify_dialog: () => ({ notify_dialog: undefined }),
    pop: () => ({ pop: undefined }),
    version: (merchant) => ({
      version: {
        ...version,
        setting_date: settingStamp(merchant).time,
        privacy_date: '20240101',
        merchant: { is_eleme: Number(merchant.setting.is_eleme), shop_num: merchant.shops.length },
      },
      check_merchant_status: setUpOf(merchant),
      protocols: undefined,
    }),
    message: (merchant, account) => ({
      message: orNone(pendingMessages(merchant).filter(isFor({ merchant, account }))),
    }),
    // `source` has each platform once and `channel` each shop: three shops on one platform give
    // one source and three channels.
    order_config: (merchant) => ({
      order_config: {
        source: [...new Set(merchant.channels.map(({ tag }) => tag))].map((tag) => ({
          name: CHANNEL_NAME_MAP[tag]!,
          value: tag,
        })),
        channel: merchant.channels.map((channel) => ({
          name: onlineName(merchant, channel),
          value: channel.id,
          tag: channel.tag,
        })),
        auto_appoint_shop: 1,
        ...cancelReasons,
      },
    }),
    map_config: () => ({ map_config: { platform: 'plain', is_map_sdk: 1 } }),
    access_shops: (merchant, account) => {
      const shops = accessShops(merchant, account)
      // Several shops in one city give that city only once.
      const codes = [...new Set(shops.map(({ city }) => city))]
      return {
        access_shops: shops,
        shops_city: codes.map((code) => ({ name: cities[code]!.name, value: code })),
      }
    },
  }

  main.post('/app/index/', ({ fields, merchant, account }) => {
    // Without `_q` all parts are built. A name that isn't in `parts` yields undefined, which
    // `Object.assign` skips.
    const wanted = fields._q ? fields._q.split(',') : Object.keys(parts)
    const index: AppIndex = Object.assign({}, ...wanted.map((name) => parts[name]?.(merchant, account)))
    // Only parts already in the reply are changed, so a caller never gets one it didn't ask for. A
    // list replaces the part; an object is merged into it field by field: `{ force_update: 1 }`
    // for `version` leaves the number 6.8.9 in place.
    for (const [name, put] of Object.entries(world.appIndex)) {
      if (name in index) index[name] = Array.isArray(put) ? put : Object.assign({}, index[name], put)
    }
    return index
  })

  main.post('/app/menu/', ({ merchant }) => ({ customer_type: merchant.info.customer_type }))
  // Applies the same override as "/app/index/"; while there is none, the spread adds nothing.
  main.open.get('/app/version/', () => ({ ...version, ...world.appIndex.version }))
  main.open.post('/app/reportVersion/', () => ({}))
})
