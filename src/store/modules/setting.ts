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

export interface SettingChange {
  /** The family of the key: "setting", "manage", "delivery_setting", "notify_setting", "account" ... */
  type: string
  field: string
  val: string | number
}

const storedFilterSwitch = () => getAppLocalStorage<SettingConfig>('merchantConfig').show_order_filter ?? 0

/** The merchant's settings record: the one place that holds it, loads it and saves a key of it. */
export const useSettingStore = defineStore('setting', () => {
  const setting = ref<SettingConfig>({})
  const orderTabs = ref<OrderTab[]>([])

  const getSettingConfig = computed(() => setting.value)
  /** The shop picks goods; others cook. */
  const isPicking = computed(() => Number(setting.value.show_meal_type) === 2)
  /** How this merchant calls the preparing step of an order. */
  const preMealTypeText = computed(() => (isPicking.value ? '拣货' : '备餐'))
  const mealTypeText = computed(() => (isPicking.value ? '拣货' : '出餐'))
  /** The device's own `show_order_filter` alone doesn't count: it is there before any load. */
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
    // It may not hold yet what has been saved since, whose switch would jump back.
    if (saved !== savedBefore) return getSetting(true)
    // Answers may overtake each other.
    if (turn > taken) {
      taken = turn
      setSetting(data || {})
    }
    return setting.value
  }

  /** They were changed elsewhere: whoever shows them hears of it once they are here. */
  async function renewSetting() {
    // They decide which tabs the next order list has.
    setOrderTabs([])
    eventBus.$emit('updateSetting', await getSetting(true))
  }

  /** What a request changes in the record holds at once on all screens, and without an answer perhaps too. */
  async function saveBy<T>(request: Promise<Reply<T>>, change: SettingConfig) {
    try {
      const reply = await request
      saved++
      Object.assign(setting.value, change)
      return reply
    } catch (error) {
      if (isUnanswered(error)) getSetting(true).catch(() => {})
      throw error
    }
  }

  /** Saves one key. What else the service makes of it comes with a reload. */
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

  /** Picks up changes made on other devices: the service's stamp differs from the one seen last. */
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
