import { computed, ref } from 'vue'
import { defineStore } from 'pinia'
import { $api, isUnanswered } from '@/api'
import { takeEarly } from '@/api/early'
import { listOf } from '@/utils/data'
import { eventBus } from '@/utils/eventBus'
import { service } from '@/utils/service'
import { getAppLocalStorage, localStorage } from '@/utils/storage'
import type { Reply } from '@/types/reply'
import type { OrderTab, SettingConfig } from '@/types/setting'
import { onMerchantEnd } from '../merchant'
import { untilAnswered } from '../untilAnswered'

export interface SettingChange {
  /**
   * The group of settings to which `field` belongs: "setting", "manage", "delivery_setting",
   * "notify_setting", "account" ...
   */
  type: string
  field: string
  val: string | number
}

const storedFilterSwitch = () => getAppLocalStorage<SettingConfig>('merchantConfig').show_order_filter ?? 0

/** The merchant's settings record. Only this store holds, loads and saves it. */
export const useSettingStore = defineStore('setting', () => {
  const setting = ref<SettingConfig>({})
  const orderTabs = ref<OrderTab[]>([])

  const getSettingConfig = computed(() => setting.value)
  /** True: goods are picked from shelves (拣货). False: food is prepared (备餐). */
  const isPicking = computed(() => Number(setting.value.show_meal_type) === 2)
  /** The word for preparing an order that suits this merchant. */
  const preMealTypeText = computed(() => (isPicking.value ? '拣货' : '备餐'))
  const mealTypeText = computed(() => (isPicking.value ? '拣货' : '出餐'))
  /** `show_order_filter` alone doesn't count: it is stored on the phone and exists before any load. */
  const isLoaded = computed(() => Object.keys(setting.value).length > 1)

  function setSetting(record: SettingConfig = {}) {
    record.show_order_filter ??= storedFilterSwitch()
    setting.value = record
    localStorage('merchantConfig', record)
  }

  function cleanSetting() {
    setting.value = {}
    localStorage('merchantConfig', {})
  }

  let asked = 0
  let taken = 0
  let saved = 0

  async function getSetting(reset = false): Promise<SettingConfig> {
    if (isLoaded.value && !reset) return setting.value
    const turn = ++asked
    const savedBefore = saved
    const { data } = await $api.call<SettingConfig>('/setting/index/', { type: 'setting' }, 'get')
    // A setting was saved during this request. The reply may still have its old value, and the switch would jump back.
    if (saved !== savedBefore) return getSetting(true)
    // Replies can arrive in another order than they were requested.
    if (turn > taken) {
      taken = turn
      setSetting(data || {})
    }
    return setting.value
  }

  const findOut = untilAnswered(() => getSetting(true))

  /** Loads the settings after they were changed elsewhere, and then tells the pages that show them. */
  async function renewSetting() {
    // The settings decide which tabs the order list has: it loads its tabs again.
    setOrderTabs([])
    eventBus.$emit('updateSetting', await getSetting(true))
  }

  /**
   * Once the request has succeeded, puts `change` into the record, so that all screens show it at once. If no answer
   * comes, the change may have been saved all the same: then the record is loaded again.
   */
  async function saveBy<T>(request: Promise<Reply<T>>, change: SettingConfig) {
    try {
      const reply = await request
      saved++
      Object.assign(setting.value, change)
      return reply
    } catch (error) {
      if (isUnanswered(error)) findOut()
      throw error
    }
  }

  /** Saves one key. If the service changes other keys along with it, they show after the next load. */
  async function settingSubmit({ type, field, val }: SettingChange) {
    const request = $api.call<string | number>('/setting/submit/', { type, field, val })
    const { data } = await saveBy(request, { [field]: val })
    setSettingUpdateTime(data || {})
    return data || {}
  }

  async function settingPrintSubmit({ type, field, val }: SettingChange) {
    const { data } = await $api.call('/printer/printerSettingSubmit/', { type, field, val })
    return data || {}
  }

  function setOrderTabs(tabs: OrderTab[]) {
    orderTabs.value = tabs
  }

  let askedTabs: Promise<OrderTab[]> | undefined

  async function loadOrderTabs() {
    try {
      const path = '/setting/getOrderTabs/'
      const { data } = await (takeEarly<OrderTab[]>(path) ?? $api.call<OrderTab[]>(path))
      setOrderTabs(listOf(data))
      return orderTabs.value
    } finally {
      askedTabs = undefined
    }
  }

  async function getOrderTabs(reset = false) {
    if (reset) return loadOrderTabs()
    return orderTabs.value.length ? orderTabs.value : (askedTabs ??= loadOrderTabs())
  }

  function cleanOrderStatus() {
    orderTabs.value = []
    localStorage('orderStatus', [])
  }

  onMerchantEnd(() => {
    cleanSetting()
    cleanOrderStatus()
  })

  function setSettingUpdateTime(time: unknown) {
    service.setSettingUpdateTime({ time })
  }

  /**
   * Loads the settings again if another device has changed them: then the service's time stamp differs from
   * the stored one.
   */
  function checkSettingUpdate(stamp: unknown) {
    if (String(service.getSettingUpdateTime().time) === String(stamp)) return
    getSetting(true).catch(() => {})
    setSettingUpdateTime(stamp)
  }

  return {
    setting,
    orderTabs,
    getSettingConfig,
    isPicking,
    preMealTypeText,
    mealTypeText,
    isLoaded,
    setSetting,
    cleanSetting,
    getSetting,
    renewSetting,
    saveBy,
    settingSubmit,
    settingPrintSubmit,
    setOrderTabs,
    getOrderTabs,
    cleanOrderStatus,
    setSettingUpdateTime,
    checkSettingUpdate,
  }
})
