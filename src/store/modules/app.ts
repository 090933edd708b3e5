import { computed, ref } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import { Config } from '@/config'
import { UPLOAD_FLAG_DEFAULT } from '@/config/upload'
import { API_CS, STATIC_ROOT } from '@/config/settings'
import { platform } from '@/platform'
import { listOf, withLists } from '@/utils/data'
import { compressor } from '@/utils/image'
import { service } from '@/utils/service'
import { onMerchantEnd } from '../merchant'
import type { AppIndex, AppMessage, OrderConfig, SuggestNotice, SuggestTips, UpdateOffer } from '@/types/app'

/**
 * Parts of the reply of `/app/index/`, such as notices, an update offer and the shops to filter by. Requests name the
 * parts that they want, in this order.
 */
const indexParts = [
  'notify_dialog',
  'pop',
  'version',
  'message',
  'order_config',
  'map_config',
  'access_shops',
] as const
export type IndexPart = (typeof indexParts)[number]

export interface UploadRequest {
  file: File | Blob | (File | Blob)[]
  type?: number | string
  /** The upload address of another server. By default the upload server is used. */
  url?: string
  /** The pictures are compressed already. */
  has_compressor?: boolean
}

/** The running app: the reply of `/app/index/`, messages, suggestion notices and facts about the screen. */
export const useAppStore = defineStore('app', () => {
  const menu = ref<{ customer_type?: number }>({})
  const appIndexData = ref<AppIndex>({})
  const message = ref<AppMessage[]>([])
  const orderConfig = ref<OrderConfig>({})
  const suggestMessage = ref<SuggestNotice[]>([])
  const showTips = ref(false)
  const suggestTips = ref<SuggestTips>({})
  const clientInfo = ref({ resolutionWidth: 375, resolutionHeight: 667 })
  const userAgent = ref('')
  const versionCode = ref(`${Config.innerVersion}.${platform.runtime.info.versionCode}`)
  /** The notice dialog is asked for once per run of the app. */
  const hasNotifyDialog = ref(false)
  const loadedParts = new Set<string>()

  const getRequestQ = computed(() =>
    indexParts.filter((part) => part !== 'notify_dialog' || !hasNotifyDialog.value),
  )
  const getCustomerType = computed(() => menu.value.customer_type ?? 0)
  const getAppIndex = computed(() => appIndexData.value)
  const getAccessShops = computed(() => appIndexData.value.access_shops ?? [])
  const getShopsCity = computed(() => appIndexData.value.shops_city ?? [])

  function setAppIndex(index: AppIndex) {
    appIndexData.value = withLists(index, 'access_shops', 'shops_city', 'message', 'protocols')
    hasNotifyDialog.value = true
  }

  function setMessage(list: AppMessage[] = []) {
    message.value = list.map((entry) => ({
      ...entry,
      avatar: `${STATIC_ROOT}/saas/image/icon_${entry.type}.jpg`,
    }))
    // The order list starts with these messages when it is opened again.
    appIndexData.value.message = list
  }

  function setOrderConfig(config: OrderConfig) {
    orderConfig.value = withLists(config, 'channel', 'source')
  }

  function setSuggestMessage(list: SuggestNotice[]) {
    suggestMessage.value = list
  }

  function setShowTips(shown: boolean) {
    showTips.value = shown
  }

  function setSuggestTips(tips: SuggestTips) {
    suggestTips.value = tips
  }

  function setClientInfo(info: { resolutionWidth: number; resolutionHeight: number }) {
    clientInfo.value = info
  }

  function initUserAgent(agent: string) {
    userAgent.value = agent
  }

  function setUserAgent(agent: string) {
    platform.runtime.setUserAgent(agent)
  }

  function resetUserAgent() {
    platform.runtime.setUserAgent(userAgent.value)
  }

  async function getMenu() {
    const { data } = await $api.call<{ customer_type?: number }>('/app/menu/')
    menu.value = data ?? {}
    service.setMerchantInfo({ ...service.getMerchantInfo(), customer_type: menu.value.customer_type })
    return menu.value
  }

  /** Loads the parts `_q` that haven't been loaded yet, or with `reset` all of them. */
  async function appIndex({ _q, reset = false }: { _q?: IndexPart[]; reset?: boolean } = {}) {
    const wanted: readonly IndexPart[] = _q ?? getRequestQ.value
    const missing = reset ? wanted : wanted.filter((part) => !loadedParts.has(part))
    if (!missing.length) return appIndexData.value

    const reply = await $api.call<AppIndex>('/app/index/', { _q: missing.join(',') })
    const data = reply.data ?? {}
    const startsAnew = reset && !_q
    if (startsAnew) loadedParts.clear()
    for (const part of missing) loadedParts.add(part)
    setAppIndex(startsAnew ? data : { ...appIndexData.value, ...data })
    if (data.order_config || startsAnew) setOrderConfig(data.order_config ?? {})
    return appIndexData.value
  }

  /**
   * Reloads the shops, cities and platforms that filters offer, because they may have changed. If that fails, the old
   * ones stay.
   */
  const renewChoices = () =>
    appIndex({ _q: ['order_config', 'access_shops'], reset: true }).then(
      () => {},
      () => {},
    )

  async function initMessage() {
    const { data } = await $api.call<AppMessage[]>('/message/index/')
    setMessage(listOf(data))
    return message.value
  }

  async function version() {
    const { data } = await $api.call<UpdateOffer>('/app/version/', {}, 'get')
    return data ?? {}
  }

  async function getCSLink({ scene = '', refer = '', token = '' } = {}) {
    const query = Object.entries({ scene, refer, token, f: 'app' })
      .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
      .join('&')
    const { data } = await $api.call<{ link?: string }>(`${API_CS}/Api_WxLink/AppCsLink/?${query}`)
    return data ?? {}
  }

  /** Uploads files, and compresses pictures first. Rejects unless the reply has the address of the stored file. */
  async function upload({ file, type = UPLOAD_FLAG_DEFAULT, url, has_compressor = false }: UploadRequest) {
    const shrink = (picture: File | Blob) => (has_compressor ? picture : compressor(picture, type))
    const pictures = Array.isArray(file) ? await Promise.all(file.map(shrink)) : await shrink(file)
    const reply = await $api.callUpload<{ url?: string }>(url || '/upload/image/', pictures, { type })
    if (reply.data?.url) return reply
    // Without an address nothing was stored, even if the reply's message says "success": show our own message.
    const isRefusal = reply.message && Number(reply.errno) !== 1
    throw isRefusal ? reply : { ...reply, message: '上传失败，请重试' }
  }

  // `hasNotifyDialog` isn't reset: the notice dialog shows only once per run of the app.
  onMerchantEnd(() => {
    menu.value = {}
    appIndexData.value = {}
    loadedParts.clear()
    message.value = []
    orderConfig.value = {}
    suggestMessage.value = []
    showTips.value = false
    suggestTips.value = {}
  })

  return {
    menu,
    appIndexData,
    message,
    orderConfig,
    suggestMessage,
    showTips,
    suggestTips,
    clientInfo,
    userAgent,
    versionCode,
    hasNotifyDialog,
    getRequestQ,
    getCustomerType,
    getAppIndex,
    getAccessShops,
    getShopsCity,
    setAppIndex,
    setMessage,
    setOrderConfig,
    setSuggestMessage,
    setShowTips,
    setSuggestTips,
    setClientInfo,
    initUserAgent,
    setUserAgent,
    resetUserAgent,
    getMenu,
    appIndex,
    renewChoices,
    initMessage,
    version,
    getCSLink,
    upload,
  }
})
