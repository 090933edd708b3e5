import { computed, ref } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import { takeEarly } from '@/api/early'
import { Config } from '@/config'
import { API_ROOT } from '@/config/settings'
import { service } from '@/utils/service'
import type { AccountInfo } from '@/types/account'
import type { MapKeys } from '@/types/map'
import type { SettingConfig } from '@/types/setting'
import { onMerchantEnd } from '../merchant'
import { useAccountStore } from './account'
import { useImStore } from './im'
import { useSettingStore } from './setting'

export interface MapConfig extends Partial<Record<'gaode' | 'baidu' | 'velmora', MapKeys>> {
  platform?: string
  /** 0: addresses are looked up by the service, not by a map provider's script. */
  is_map_sdk?: number
}

export interface StartUpData {
  setting?: SettingConfig
  account?: AccountInfo
  plugin?: Record<string, number | string>
  icon?: { src?: string }
  map_config?: MapConfig
  transfer?: { transfer_open?: number }
  printer?: { order_print_confirm?: number }
  is_manager?: number
  is_show_take_goods?: number
  is_show_media?: boolean
  is_create_order_limit?: boolean
}

export interface MapFields {
  latitude: string
  longitude: string
}

const gcj02: MapFields = { latitude: 'gcj02_latitude', longitude: 'gcj02_longitude' }

/** Which pair of an address's coordinates each map platform uses. */
const mapFields: Record<string, MapFields> = {
  baidu: { latitude: 'latitude', longitude: 'longitude' },
  gaode: gcj02,
  velmora: gcj02,
  plain: gcj02,
}

/** The start-up data, which the client loads once per login. */
export const useInitStore = defineStore('init', () => {
  const plugin = ref<Record<string, number | string>>({})
  const account = ref<AccountInfo>({})
  const waterMakerUrl = ref('')
  const iconScript = ref('')
  const mapConfig = ref<MapConfig>({})
  const orderTransfer = ref<NonNullable<StartUpData['transfer']>>({})
  const printer = ref<NonNullable<StartUpData['printer']>>({})

  const getPlugin = computed(() => plugin.value)
  const getAccount = computed(() => account.value)
  const getMapConfig = computed(() => mapConfig.value)
  const getMapFields = computed<Partial<MapFields>>(() => mapFields[mapConfig.value.platform ?? ''] ?? {})
  const getOrderTransfer = computed(() => orderTransfer.value)
  const getPrint = computed(() => printer.value)
  const getWaterMakerUrl = computed(() => waterMakerUrl.value)

  /** Whether the start-up data of this merchant have come. */
  let isTaken = false

  function take(data: StartUpData) {
    useSettingStore().setSetting(data.setting)
    const accounts = useAccountStore()
    // The four flags below belong to the account that is signed in, even if the reply has no account record.
    const known = data.account?.id ? data.account : service.getAccountInfo()
    accounts.setAccountDetail({
      ...known,
      is_manager: data.is_manager ?? 0,
      is_show_take_goods: data.is_show_take_goods ?? 0,
      is_show_media: data.is_show_media ?? false,
      is_create_order_limit: data.is_create_order_limit ?? false,
    })
    account.value = accounts.getAccountDetail
    waterMakerUrl.value = `${API_ROOT}/account/watermark/?token=${service.getToken()}&v=${Config.innerVersion}`
    plugin.value = data.plugin ?? {}
    mapConfig.value = data.map_config ?? {}
    orderTransfer.value = data.transfer ?? {}
    printer.value = data.printer ?? {}
    iconScript.value = data.icon?.src ?? ''
    isTaken = true
  }

  /** If the settings among the start-up data were empty, all are loaded again. */
  const isStarted = () => isTaken && useSettingStore().isLoaded

  /** Loads the start-up data into the stores if they are missing; with `reset` always. */
  async function initSetting(reset = false) {
    if (isStarted() && !reset) return
    const path = '/init/initSetting/'
    const { data } = await (takeEarly<StartUpData>(path) ?? $api.call<StartUpData>(path))
    take(data ?? {})
  }

  let starting: Promise<void> | undefined

  async function start() {
    if (isStarted()) return
    await initSetting()
    startIm()
  }

  /**
   * Called before every page that needs a login. Loads the start-up data and the chat's counters if they are
   * missing. Simultaneous calls share one request.
   */
  const init = () => (starting ??= start().finally(() => (starting = undefined)))

  function startIm() {
    const im = useImStore()
    im.init().catch(() => {})
    im.notify()
  }

  onMerchantEnd(() => {
    isTaken = false
    plugin.value = {}
    account.value = {}
    waterMakerUrl.value = ''
    mapConfig.value = {}
    orderTransfer.value = {}
    printer.value = {}
  })

  return {
    plugin,
    account,
    waterMakerUrl,
    iconScript,
    mapConfig,
    orderTransfer,
    printer,
    getPlugin,
    getAccount,
    getMapConfig,
    getMapFields,
    getOrderTransfer,
    getPrint,
    getWaterMakerUrl,
    initSetting,
    init,
    startIm,
  }
})
