import { computed, ref } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import type { ShopDetail } from '@/types/shop'
import type { SignInReply } from '../session'
import { onMerchantEnd } from '../merchant'

/** Data that the service sends for all steps of the sign-up. */
export interface RegisterBase {
  /** Kinds of business, by their value. */
  categorys?: Record<string, string>
  /** 1: customer service answers inside the app. */
  customer_type?: number | string
  customer?: { phone?: string }
  advert?: Record<string, unknown>
}

/** The steps in which a new merchant signs up. */
export const useRegisterStore = defineStore('register', () => {
  const baseData = ref<RegisterBase>({})
  const advert = computed(() => baseData.value.advert ?? {})
  /** The fields sent last to finish the sign-up; `registerData` is the reply. */
  const form = ref<Fields>({})
  const registerData = ref<Record<string, unknown>>({})

  onMerchantEnd(() => {
    form.value = {}
    registerData.value = {}
  })

  /** Callers don't wait for this: the sign-up works without these data too. */
  async function registerIndex() {
    const { data } = await $api.call<RegisterBase>('/register/index/')
    baseData.value = data || {}
    return baseData.value
  }

  /** Creates the merchant with its first staff account. */
  async function registerBase(fields: Fields) {
    const { data } = await $api.call<SignInReply>('/register/registerBase/', fields)
    return data || {}
  }

  /** Creates the merchant's first dispatch shop. */
  async function registerShop(fields: Fields) {
    const { data } = await $api.call<Partial<ShopDetail>>('/register/completeShop/', fields)
    return data || {}
  }

  async function registerSubmit(fields: Fields) {
    const { data } = await $api.call<Record<string, unknown>>('/register/submit/', fields)
    form.value = fields
    registerData.value = data || {}
    return registerData.value
  }

  return {
    baseData,
    advert,
    form,
    registerData,
    registerIndex,
    registerBase,
    registerShop,
    registerSubmit,
  }
})
