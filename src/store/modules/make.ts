import { computed, ref } from 'vue'
import { defineStore } from 'pinia'
import { ApiMake } from '@/api/make'
import { API_MAKE } from '@/config/settings'
import type {
  MakePage,
  MakerLevel,
  MakerManagerStats,
  MakerOrder,
  MakerSetting,
  MakerSettingChange,
  MakerStaff,
  MakerStaffStats,
  MakeStatus,
} from '@/types/make'
import type { MakeConfig } from '@/types/records'
import { service } from '@/utils/service'
import { onMerchantEnd } from '../merchant'

type Id = number | string
interface Paging {
  page: number
  page_size: number
}
type LevelFields = { name: string; order_number: Id | null; amount: Id | null; account_ids: string }

const send = <T>(path: string, params?: object) => ApiMake.callSign<T>(API_MAKE + path, params)

/** The service's order ids are numbers, so an id of digits is sent as a number. Any other id is sent as it is. */
const counted = (id: Id) => (/^\d+$/.test(String(id)) ? Number(id) : id)

/** Requests to the service of the production assistant (制作助手), its sign-in and its settings. */
export const useMakeStore = defineStore('make', () => {
  /** The sign-in. At the start it is the one stored by the app's last run. */
  const loginMake = ref<Partial<MakeConfig>>(service.getMakeConfig())
  const settingData = ref<MakerSetting>({})

  const getMakeLoginConfig = computed(() => loginMake.value)
  const getSettingConfig = computed(() => settingData.value)
  /** Staff who make orders themselves. The others assign orders to them. */
  const isMaker = computed(() => Number(loginMake.value.role_type) > 1)
  /** Staff who may also change the settings. */
  const isMaster = computed(() => Number(loginMake.value.role_type) === 1)

  onMerchantEnd(() => {
    loginMake.value = {}
    settingData.value = {}
  })

  async function makeLogin({ account_id }: { account_id: Id }) {
    const login =
      (await send<MakeConfig>('/auth/login/', { account_id: Number.parseInt(String(account_id)) })).data || {}
    loginMake.value = login
    service.setMakeConfig({ ...service.getMakeConfig(), ...login })
    return login
  }

  async function signIn() {
    await makeLogin({ account_id: service.getAccountInfo().id ?? '' })
    if (isMaster.value) makeGetSetting().catch(() => {})
  }

  let signingIn: Promise<void> | undefined
  /** Signs in first if necessary: any page can be the first one after a sign-in has expired. */
  async function call<T>(path: string, params?: object) {
    if (!service.getMakeConfig().access_token) {
      await (signingIn ??= signIn().finally(() => (signingIn = undefined)))
    }
    return send<T>(path, params)
  }
  const ask = async <T>(path: string, params?: object) => ((await call<T>(path, params)).data || []) as T

  async function makeStaffDutyStatus({ status = '1' }: { status?: number | string }) {
    await ask('/staff/duty_status_change/', { status })
    const duty_status = Number(status)
    loginMake.value.duty_status = duty_status
    // Only `duty_status` is changed: the access token in this record may be newer than the one in `loginMake`.
    service.setMakeConfig({ ...service.getMakeConfig(), duty_status })
  }

  async function makeGetSetting(reset = false) {
    if (reset || !Object.keys(settingData.value).length) {
      settingData.value = (await call<MakerSetting>('/manager/get_setting/')).data || {}
    }
    return settingData.value
  }

  return {
    loginMake,
    settingData,
    getMakeLoginConfig,
    getSettingConfig,
    isMaker,
    isMaster,
    makeLogin,
    makeStaffDutyStatus,
    makeGetSetting,

    makeGetSummary: ({ shop_id = 0, source }: { shop_id?: number; source?: string }) =>
      ask<{ wait_num?: Id; making_num?: Id; complete_num?: Id }>('/maker/order_status_count/', {
        shop_id,
        source,
      }),

    /** Resolves with the whole reply. */
    makeGetOrderList: ({
      shop_id = 0,
      order = 0,
      ...params
    }: Paging & { status: MakeStatus; shop_id?: number; order?: number; source?: string }) =>
      call<MakePage<MakerOrder>>('/maker/order_list/', { ...params, shop_id, order }),
    makeSearchList: (params: Paging & { keyword: string; filter?: string }) =>
      ask<MakePage<MakerOrder>>('/maker/order_list/', params),
    makeGetOrderDetail: (params: { order_no: Id }) => ask<MakerOrder>('/maker/order_detail/', params),
    makeGetAccountAccess: () => ask('/maker/get_account_access/'),

    makeBegin: ({ order_id }: { order_id: Id }) => ask('/staff/making/', { order_id: counted(order_id) }),
    makePause: ({ order_id }: { order_id: Id }) => ask('/staff/pause/', { order_id: counted(order_id) }),
    /** `report`: addresses of the photos, if the settings require photos. */
    makeFinish: ({ order_id, report }: { order_id: Id; report?: string[] }) =>
      ask('/staff/complete/', { order_id: counted(order_id), report }),

    makeStaffList: ({ order_id, ...params }: Paging & { order_id: Id; role_type?: number }) =>
      ask<MakePage<MakerStaff>>('/manager/staff_list/', { ...params, order_id: counted(order_id) }),
    /** Assigns an order to a staff member, even if another one has begun it. */
    makeAssignOrder: ({ order_id, account_id }: { order_id: Id; account_id: Id }) =>
      ask('/manager/assign_order/', { order_id: counted(order_id), account_id }),
    makeGetPerf: ({ order_id }: { order_id: Id }) =>
      ask<{ order_amount?: Id; perf_amount?: Id }>('/manager/get_perf_info/', {
        order_id: counted(order_id),
      }),
    /** `deduct_amount` is taken off the maker's pay for the order, in fen. */
    makeSetPerf: ({ order_id, deduct_amount = 0 }: { order_id: Id; deduct_amount?: number }) =>
      ask('/manager/deduct_perf/', { order_id, deduct_amount }),

    makeSaveSetting: (params: MakerSettingChange) => ask('/manager/save_setting/', params),

    makeGetLevelList: () => ask<MakePage<MakerLevel>>('/manager/level_list/'),
    makeAddLevel: (params: LevelFields) => ask('/manager/add_level/', params),
    makeUpdateLevel: (params: LevelFields & { level_id: Id }) => ask('/manager/update_level/', params),
    makeDeleteLevel: (params: { level_id: Id }) => ask('/manager/delete_level/', params),

    makeMakerList: (params: Paging) => ask<MakePage<MakerStaff>>('/manager/maker_list/', params),
    /** Resolves with the whole reply. `level_id`: 0 for all, -1 for those without a level. */
    makeStaffGroupList: (params: Paging & { level_id: number }) =>
      call<MakePage<MakerStaff>>('/manager/staff_group_list/', params),
    makeChangeLevel: (params: { account_id: Id; level_id?: Id }) => ask('/manager/change_level/', params),

    /** Both times are the midnights that begin the first and the last day, in Unix seconds. */
    makeManagerStatsData: (params: { start_time?: number; end_time?: number; shop_id: number }) =>
      ask<MakerManagerStats>('/manager/stats/', params),
    makeStaffStatsData: (params: { start_time?: number; end_time?: number }) =>
      ask<MakerStaffStats>('/staff/stats/', params),
  }
})
