import { computed, ref, shallowRef } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import { API_GOODS } from '@/config/settings'
import { _formTpl, _skuTpl } from '@/lib/const/goodsTemplate'
import type {
  BatchPrice,
  CategoryChoice,
  CategoryOption,
  GoodsDetail,
  GoodsShop,
  PlatformCategory,
  PropertyDefinitions,
} from '@/types/goods'
import { listOf } from '@/utils/data'
import { onMerchantEnd } from '../merchant'

type Id = number | string

const _BatchPrice = (): BatchPrice => ({
  price_type: '涨价',
  price_way: 0,
  price: '',
  priceRange: '',
})

const get = <T>(path: string, fields?: Fields) => $api.call<T>(API_GOODS + path, fields, 'get')
const post = <T>(path: string, fields?: Fields) => $api.call<T>(API_GOODS + path, fields)

/** The goods record that the form and its pages edit, and the options that they offer. */
export const useGoodsFormStore = defineStore('goodsForm', () => {
  const form = ref(_formTpl())
  const BatchPrice = ref(_BatchPrice())
  /** The goods record loaded last, for the form or for a change of its prices. */
  const goodsDetail = ref<Partial<GoodsDetail>>({})
  /** `channelInfo` holds the goods service's own id for each sales platform, by the platform's key. */
  const goodsConfig = shallowRef<{ channelInfo?: Record<string, Id> }>({})
  const goodsUnitData = shallowRef<string[]>([])
  const categoryConfigData = shallowRef<CategoryOption[]>([])
  /** The platforms on which the merchant can sell. */
  const channelListData = shallowRef<Record<string, { tag: string; name: string }>>({})
  /** The properties that each sales platform asks for in the category chosen there, by the platform's key. */
  const goodsPropertyMap = ref<Record<string, PropertyDefinitions>>({})

  const getCheckedChannels = computed(() =>
    form.value.channels.flatMap((tag) => channelListData.value[tag]?.name ?? []).join('、'),
  )
  const getGoodsCategory = computed(() => {
    const ids = String(form.value.category_id).split(',')
    return categoryConfigData.value.filter(({ value }) => ids.includes(String(value)))
  })
  /** The goods service's own id for a sales platform, which requests send as `channel`. */
  const channelOf = (tag: string) => goodsConfig.value.channelInfo?.[tag] ?? ''

  function resetForm() {
    form.value = _formTpl()
    goodsPropertyMap.value = {}
  }
  const resetBatchPrice = () => void (BatchPrice.value = _BatchPrice())

  async function initGoodsConfig() {
    const { data } = await get<typeof goodsConfig.value>('/goods/config/')
    goodsConfig.value = data ?? {}
  }

  /** Resolves with the store's own record, not a copy: the pages share it, also when they change it. */
  async function initGoodsDetail(id: Id) {
    const { data } = await get<GoodsDetail>('/goods/detail/', { goods_id: String(id) })
    goodsDetail.value = data ?? {}
    if (!Object.keys(goodsDetail.value).length) throw { message: '商品信息加载失败，请重试' }
    return goodsDetail.value as GoodsDetail
  }

  async function getGoodsUnit() {
    goodsUnitData.value = listOf((await get<string[]>('/goods/unit/')).data)
  }
  async function getChannelList() {
    channelListData.value = (await get<typeof channelListData.value>('/channel/list/')).data ?? {}
  }
  async function getCategoryConfig() {
    categoryConfigData.value = listOf((await get<CategoryOption[]>('/category/config/')).data)
  }

  /** The merchant's online shops. */
  const getChannelShopList = async () => listOf((await get<GoodsShop[]>('/channel/shop/')).data)

  /** A sales platform's categories: all levels, or with `depth` and `parentId` only one. */
  const getGoodsTags = async (fields: { tag: string; depth?: number; parentId?: Id }) =>
    listOf(
      (await post<PlatformCategory[]>('/goods/tags/', { ...fields, channel: channelOf(fields.tag) })).data,
    )

  const newest: Record<string, object> = {}
  /**
   * Loads the properties that a sales platform asks for in a category. Until they are there, and after a
   * failure, `goodsPropertyMap` has no entry for the platform.
   */
  async function getGoodsTagProperty({ tag, id }: { tag: string; id: Id }) {
    const map = goodsPropertyMap.value
    const request = (newest[tag] = {})
    delete map[tag]
    const { data } = await post<PropertyDefinitions>('/goods/tagProperty/', {
      tag,
      id,
      channel: channelOf(tag),
    })
    // If another category was chosen meanwhile, this reply is out of date. If another goods record was
    // opened, `map` is no longer in use.
    if (newest[tag] === request) map[tag] = data ?? {}
  }

  /** Sets a platform's category. Other categories have other properties, so the values entered so far are deleted. */
  async function setPlatformCategory(tag: string, choice: CategoryChoice) {
    const { source_cate_map, propertys, skus } = form.value
    source_cate_map[tag] = choice
    propertys[tag] = {}
    for (const sku of skus) sku.sale_propertys = { ...sku.sale_propertys, [tag]: {} }
    await getGoodsTagProperty({ tag, id: String(choice.value).split(',').at(-1)! })
  }

  /** Searches the values of a property, such as brands. */
  const gwPropertyList = async (fields: { keyword: string; attrId: Id }) =>
    listOf(
      (await post<{ data?: { value_id: Id; value: string }[] }>('/product/gwPropertyList/', fields)).data
        ?.data,
    )

  const goodsSubmit = (fields: Fields) => post('/goods/submit/', fields)

  onMerchantEnd(() => {
    resetForm()
    resetBatchPrice()
    goodsDetail.value = {}
    goodsConfig.value = {}
    goodsUnitData.value = []
    categoryConfigData.value = []
    channelListData.value = {}
  })

  return {
    form,
    /** A new SKU. */
    skuTpl: _skuTpl,
    BatchPrice,
    goodsDetail,
    goodsConfig,
    goodsUnitData,
    categoryConfigData,
    channelListData,
    goodsPropertyMap,
    getCheckedChannels,
    getGoodsCategory,
    channelOf,
    resetForm,
    resetBatchPrice,
    initGoodsConfig,
    initGoodsDetail,
    getGoodsUnit,
    getChannelList,
    getChannelShopList,
    getCategoryConfig,
    getGoodsTags,
    getGoodsTagProperty,
    setPlatformCategory,
    gwPropertyList,
    goodsSubmit,
  }
})
