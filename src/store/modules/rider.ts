import { ref } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import type { DispatchRider } from '@/types/courier'
import type { RiderSetting, RiderSettingGroup } from '@/types/rider'
import { onMerchantEnd } from '../merchant'

type Id = number | string

/** The merchant's own riders. */
export const useRiderStore = defineStore('rider', () => {
  /** The rider settings, which also say what staff may do with riders. */
  const setting = ref<RiderSetting>({})

  onMerchantEnd(() => (setting.value = {}))

  /**
   * The riders who can take an order, or several orders whose ids are joined by ",". `keyword`: a rider's
   * name or phone number.
   */
  const dispatch = (fields: { shop_id: Id; order_id: Id } | { shop_id: Id; order_id: Id; keyword: string }) =>
    $api.call<DispatchRider[]>('/rider/dispatch/', fields)

  async function getSetting() {
    return (setting.value = (await $api.call<RiderSetting>('/rider/setting/')).data || {})
  }

  /** The settings in the groups in which the service wants them shown. */
  async function getSettingTpl() {
    type Groups = RiderSettingGroup[] | Record<string, RiderSettingGroup>
    return Object.values((await $api.call<Groups>('/rider/settingTpl/')).data || {})
  }

  return { setting, dispatch, getSetting, getSettingTpl }
})
