import { ref, shallowRef } from 'vue'
import { defineStore } from 'pinia'
import { $api, isUnanswered } from '@/api'
import type { Fields, Query } from '@/api/HttpRequest'
import { API_STOCK } from '@/config/settings'
import type {
  CostCardLine,
  FlatCategory,
  Restock,
  ShelfArea,
  StockCategory,
  StockChannels,
  StockConfig,
  StockFlowEntry,
  StockItem,
  StockOrder,
  StockOrderConfig,
  StockOrderLine,
  StockReportPage,
  StockSetting,
  Supplier,
  Warehouse,
} from '@/types/stock'
import type { Choice } from '@/types/app'
import { hasFields } from '@/utils/data'
import { getAppLocalStorage, localStorage } from '@/utils/storage'
import { onMerchantEnd } from '../merchant'
import { untilAnswered } from '../untilAnswered'

type Saved = { data?: { id?: string | number } }

/**
 * A record that several pages fill in one after the other: a stock document, a supplier with its goods, or a
 * slot of a shelf.
 */
export interface StockBuffer {
  params: object | ''
  goods: StockOrderLine[] | ''
}

/** The names in a text, where spaces separate them. */
type NameIn<Names extends string> = Names extends `${infer First} ${infer Others}`
  ? First | NameIn<Others>
  : Names

/** Fields with these names. Any of them may be missing. */
type Given<Names extends string> = { [Name in NameIn<Names>]?: Query[string] }

/** The fields `Own`, where one whose name isn't in the text can have no value. */
type Known<Names extends string, Own> = Own & Record<Exclude<keyof Own, NameIn<Names>>, never>

/**
 * The fields that a request sends: `names`, separated by spaces. Empty values, 0 too, become the default or
 * an empty text.
 */
const fieldsOf = (names: string, given: Query, defaults: Fields): Fields =>
  Object.fromEntries(
    names
      .split(' ')
      .filter(Boolean)
      .map((name) => [name, given[name] || (defaults[name] ?? '')]),
  )

/**
 * `list<Reply>('/path/')('id name')` is a request that sends an id and a name. A field that isn't named there would be
 * dropped, so it is a type error to give one.
 */
const call =
  (method: 'get' | 'post', empty: () => object) =>
  <T extends object>(path: string) =>
  <Names extends string = ''>(names?: Names, defaults: Fields = {}) =>
  async <Own extends Query>(given?: Known<Names, Own>) => {
    const fields = fieldsOf(names ?? '', given ?? {}, defaults)
    const { data } = await $api.call<T>(API_STOCK + path, fields, method)
    // If nothing is found, the service may also send an empty text or record.
    return (hasFields(data) ? data : empty()) as T
  }
const list = call('get', () => [])
const read = call('get', () => ({}))
const send = call('post', () => ({}))

const document = { params: null }
const lineList = 'params goods'
const item =
  'id name thumb category_id sku_name brand_name goods_barcode stock_unit buy_number buy_unit stock_max stock_min expire_day expire_warning code'
const supplier = 'id balance_type name contact_name contact_phone address_detail limit_amount send_amount'

const joined = (value: Query[string]) => (Array.isArray(value) ? value.join() : value)

/** Requests to the stock server, and the record that its pages fill in together. */
export const useStockStore = defineStore('stock', () => {
  // Continues with the stored record if the client was reloaded while it was being filled in.
  const { params = '', goods = '' } = getAppLocalStorage<StockBuffer>('orderSubmit')
  const orderSubmitData = shallowRef<StockBuffer>({ params, goods })

  /** Replaces what is given. With `cover`, what isn't given is emptied. */
  function setOrderSubmit({ cover, params, goods }: Partial<StockBuffer> & { cover?: boolean }) {
    const kept = cover ? undefined : orderSubmitData.value
    const next = { params: params || (kept?.params ?? ''), goods: goods || (kept?.goods ?? '') }
    orderSubmitData.value = next
    if (!next.params && !next.goods) localStorage('orderSubmit', null)
  }

  const initSetting = ref<StockSetting>({})
  const isOn = (field: keyof StockSetting) => Number(initSetting.value[field]) > 0

  onMerchantEnd(() => {
    setOrderSubmit({ cover: true })
    initSetting.value = {}
  })

  const readSetting = read<{ data?: StockSetting }>('/setting/')('field val')
  async function setting(given?: Given<'field val'>) {
    initSetting.value = (await readSetting(given)).data ?? {}
    return initSetting.value
  }
  const findOut = untilAnswered(() => setting())
  const submitSetting = send('/setting/submit/')('field val')
  async function settingSubmit(given: Given<'field val'>) {
    try {
      const saved = await submitSetting(given)
      findOut()
      return saved
    } catch (error) {
      // The service may have saved it all the same.
      if (isUnanswered(error)) findOut()
      throw error
    }
  }

  const readFlow = list<{ flows?: StockFlowEntry[] }>('/stock/detail/')('id warehouse warehouse_id')
  const submitAgreement = send('/agreement/submit/')('supplier_id goods')
  const syncGoods = send('/goods/sync/')('ids wids')
  const readAgreement = read<{ goods?: StockOrderLine[] }>('/agreement/detail/')('supplier_id')
  const deleteSupplier = send('/supplier/delete/')('id supplier_id')

  return {
    orderSubmitData,
    setOrderSubmit,
    initSetting,
    isOn,
    setting,
    settingSubmit,

    // Stock and documents
    indexSearch: list('/index/search/')('page keyword warehouse_id'),
    index: list('/index/')('page keyword warehouse_id category filter'),
    indexConfig: list<StockConfig>('/index/config/')('warehouse_id'),
    indexDetail: list('/index/detail/')('id warehouse_id'),
    stockDetail: ({ id, warehouse_id }: Given<'id warehouse_id'>) =>
      readFlow({ id, warehouse: warehouse_id, warehouse_id }),
    orderStatus: send('/order/status/')('status id'),
    orderSubmit: send('/order/submit/')(`${lineList} type`, document),
    buySubmit: send('/buy/submit/')(lineList, document),
    orderDelete: send('/order/delete/')('id'),
    orderDetail: list<StockOrder>('/order/detail/')('id'),
    orderList: list('/order/list/')('page category warehouse_id supplier_id type status'),
    orderConfig: list<StockOrderConfig>('/order/config/')(),
    buyRestock: list<Restock>('/buy/restock/')('warehouse_id'),
    buyOrder: list('/buy/order/')('warehouse_id'),
    buyPredict: list<StockOrderLine[]>('/buy/predict/')(
      'warehouse_id predict_start predict_end history_start history_end predict_amount',
    ),
    checkSubmit: ({ params }: Given<'params'>) =>
      send<{ showGoods?: StockOrderLine[] }>('/order/checkSubmit/')('params type', { params: null })({
        params,
        type: 'check',
      }),
    reportList: ({ field, ...given }: Given<'field warehouse_id start_time end_time page'>) =>
      list<{ data?: StockReportPage }>(`/report/${field}/`)('warehouse_id start_time end_time page', {
        page: '1',
      })(given),

    // What stock documents refer to: warehouses, suppliers, shelves and items
    warehouseDelete: send('/warehouse/delete/')('id'),
    warehouseSubmit: ({ status, ...given }: Given<'id name status source_id'>) =>
      send('/warehouse/submit/')('id name status source_id', { status: 0 })({
        ...given,
        status: Number(status) || 0,
      }),
    warehouseDetail: read<Warehouse>('/warehouse/detail/')('id'),
    warehouseList: list<Warehouse[]>('/warehouse/list/')(),
    warehouseConfig: read<{ source?: Choice[] }>('/warehouse/config/')('id'),
    supplierDelete: ({ id }: Given<'id'>) => deleteSupplier({ id, supplier_id: id }),
    supplierSubmit: send<Saved>('/supplier/submit/')(supplier),
    supplierDetail: read<Supplier>('/supplier/detail/')('id'),
    agreementSubmit: ({ id, goods }: { id: string | number; goods: object[] }) =>
      submitAgreement({ supplier_id: id, goods: JSON.stringify(goods) }),
    supplierAgreementDetail: ({ id }: Given<'id'>) => readAgreement({ supplier_id: id }),
    supplierSearch: read('/supplier/search/')('keyword'),
    supplierList: list<Supplier[]>('/supplier/list/')('keyword'),
    locationDetail: list<StockOrderLine[]>('/location/detail/')('id warehouse_id'),
    locationDelete: send('/location/delete/')('id type warehouse_id'),
    locationRelate: send('/location/relate/')('position goods'),
    locationAdd: send('/location/add/')('warehouse_id box layer id type'),
    locationSubmit: send('/location/submit/')('warehouse_id box layer tag id'),
    locationConfig: read<{ warehouses?: Choice[] }>('/location/config/')(),
    locationList: list<ShelfArea[]>('/location/list/')('warehouse_id'),
    consumeCategory: list<FlatCategory[]>('/consume/category/')('category'),
    consumeList: read('/consume/list/')('category page'),
    consumeDetail: read<{ goods?: CostCardLine[] }>('/consume/detail/')('goods_id sku_id'),
    consumeSubmit: send('/consume/submit/')('goods_id sku_id goods channel_id'),
    onlineCategory: list<FlatCategory[]>('/online/onlineCategory/')('warehouse_id channelId'),
    onlineList: read('/online/onlineList/')('category channelId page'),
    onlineSubmit: send('/consume/submit/')('goods_id sku_id goods'),
    categoryList: list<StockCategory[]>('/category/list/')(),
    categoryParents: read('/category/parents/')(),
    categoryDetail: read('/category/detail/')('id'),
    categorySubmit: send('/category/submit/')('id name parent_id'),
    categoryDelete: send('/category/delete/')('id'),
    goodsCategory: list<FlatCategory[]>('/goods/category/')('category'),
    stockCategory: list<FlatCategory[]>('/index/category/')('warehouse_id'),
    goodsList: read('/goods/list/')('category page keyword', { page: 1 }),
    goodsDetail: read<StockItem>('/goods/detail/')('id'),
    goodsSync: ({ ids, wids }: Given<'ids wids'>) => syncGoods({ ids, wids: joined(wids) }),
    goodsStatus: send('/goods/status/')('ids status'),
    goodsDeletes: send('/goods/deletes/')('ids status'),
    goodsSearch: read('/goods/search/')('keyword is_buy', { is_buy: 'buy_unit' }),
    goodsSubmit: send<Saved>('/goods/submit/')(item),
    channelList: send<StockChannels>('/online/allChannel/')(),
  }
})
