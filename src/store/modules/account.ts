import { computed, ref } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import type { AccountInfo } from '@/types/account'
import { hasAccess } from '@/utils/access'
import { service } from '@/utils/service'
import { onMerchantEnd } from '../merchant'

/** Only the start-up data contain these flags. If a later account record lacks them, the known values stay. */
const startUpFlags = ['is_manager', 'is_show_take_goods', 'is_show_media', 'is_create_order_limit'] as const

/** The account as the service sends it: `access` can be a list, and a password can be included. */
type SentAccount = Omit<AccountInfo, 'access'> & { access?: string | (string | number)[]; password?: string }

/** Who is signed in, and what this staff member may do. */
export const useAccountStore = defineStore('account', () => {
  const accountDetailData = ref<AccountInfo>({})
  const getAccountDetail = computed(() => accountDetailData.value)

  /** Whether the signed-in account has the right with this id. */
  const can = (id: number | string) => hasAccess(accountDetailData.value, id)
  const supportOrderDelivery = computed(() => can(4))
  const supportOrderDeliveryIgnore = computed(() => can(64))
  const supportOrderEdit = computed(() => can(45))

  /** Stores a new account record, here and on the phone. */
  function setAccountDetail({ password: _secret, access = '', ...record }: SentAccount) {
    if (!record.id) return
    const former = service.getAccountInfo()
    const account: AccountInfo = { ...record, access: String(access), token: record.token || former.token }
    if (String(former.id) === String(account.id)) {
      for (const flag of startUpFlags) Object.assign(account, { [flag]: account[flag] ?? former[flag] })
    }
    accountDetailData.value = account
    service.setAccountInfo(account)
  }

  async function accountDetail(id: string | number) {
    const { data } = await $api.call<AccountInfo>('/account/detail/', { id }, 'get')
    return data ?? {}
  }

  onMerchantEnd(() => (accountDetailData.value = {}))

  return {
    accountDetailData,
    getAccountDetail,
    can,
    supportOrderDelivery,
    supportOrderDeliveryIgnore,
    supportOrderEdit,
    setAccountDetail,
    accountDetail,
  }
})
