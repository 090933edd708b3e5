import { ref } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import type { Fields, Query } from '@/api/HttpRequest'
import type {
  AccountForm,
  BindingPages,
  ChannelExist,
  ChannelTab,
  OnlineShop,
  PlatformShop,
  ShopCategory,
} from '@/types/channel'
import type { ChannelName } from '@/types/orderForm'
import { listOf, withLists } from '@/utils/data'
import { onMerchantEnd } from '../merchant'

type Id = number | string

interface ChannelConfig {
  /** The sales platforms that the service supports, by their key. */
  list?: Record<string, object | undefined>
  group?: unknown
  category?: ShopCategory[] | Record<string, ShopCategory>
}

/** Identifies a shop on a sales platform. */
interface SourceShop {
  channel: string
  source_id: string
  /** The way in which the shop is bound. */
  source_key?: Id
}

// Resolves with the reply's data, or with an empty record if there are none.
const get = async <T>(path: string, fields?: object): Promise<Partial<T>> =>
  (await $api.call<T>(path, fields as Query, 'get')).data || {}
const post = async <T>(path: string, fields?: object): Promise<Partial<T>> =>
  (await $api.call<T>(path, fields as Fields)).data || {}

/** The merchant's online shops, and the calls that bind them. */
export const useChannelStore = defineStore('channel', () => {
  const channels = ref<({ value: string } & Record<string, unknown>)[]>([])
  const channelGroup = ref<unknown>()
  const channelCategory = ref<NonNullable<ChannelConfig['category']>>({})

  function setChannelConfig({ list, group, category }: ChannelConfig = {}) {
    channels.value = Object.entries(list ?? {}).map(([value, row]) => ({ ...row, value }))
    channelGroup.value = group
    channelCategory.value = category ?? {}
  }

  onMerchantEnd(setChannelConfig)

  return {
    channels,
    channelGroup,
    channelCategory,
    setChannelConfig,

    async channelConfig() {
      const config = await get<ChannelConfig>('/channel/config/')
      setChannelConfig(config)
      return config
    },
    channelList: () => get('/channel/list/'),
    /** Resolves with the whole reply. */
    getChannelTabs: () => $api.call<ChannelTab[]>('/channel/getChannelTabs/'),
    /** Resolves with the whole reply. `tag` is a sales platform's key. */
    getChannelList: (query: { page: number; tag: string; keyword: string }) =>
      $api.call<{ data?: OnlineShop[]; isLast?: boolean }>('/channel/getChannelList/', query),
    channelDetail: (id: Id) => get<OnlineShop>('/channel/detail/', { id }),
    channelSubmit: (shop: object) => post('/channel/submit/', shop),
    /** The online shops to which an order can belong. */
    channelNameList: async () => listOf<ChannelName>(await get('/channel/nameList/')),
    /** Starts to unbind a shop. `url` is the sales platform's page on which the user does the rest. */
    release: (id: Id) => post<{ url: string }>('/channel/release/', { id }),
    /** Asks the service to check whether the shop is open. */
    channelRefresh: (id: Id) => post<{ is_online: Id }>('/channel/refresh/', { id }),

    /** The sales platform's pages for binding a shop: those for one way of binding (`page`), or the general ones. */
    channelRelate: async (platform: { channel: string; page?: Id }) =>
      withLists(await get<BindingPages>('/channel/relate/', platform), 'shop_type'),
    channelDoAuth: (shop: SourceShop) => get('/channel/doAuth/', shop),
    /** Some platforms are sent as `channel`, others as `channel_tag` together with the shop's name. */
    channelDoAuthTikTok: (
      form: AccountForm & ({ channel: string } | { channel_tag: string; shop_name: string }),
    ) => get('/channel/doAuthTikTok/', form),
    channelGetPoiCode: (fields: object) => post('/channel/getPoiCode/', fields),
    channelRefreshPoiCode: (fields: object) => post('/channel/refreshPoiCode/', fields),
    /** The shops of an account on a platform; `source_id` is the account. */
    channelPlatShopList: async (account: { channel_tag: string; source_id: string }) =>
      listOf<PlatformShop>(await post('/channel/getPlatShopList/', account)),
    checkChannelExist: (shop: SourceShop) => get<ChannelExist>('/channel/checkChannelExist/', shop),
    /** Binds a shop to this merchant, although another one had bound it before. */
    doUpdateAuth: (shop: SourceShop) => post('/channel/doUpdateAuth/', shop),
  }
})
