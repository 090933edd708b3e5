import { computed, reactive } from 'vue'
import { showFailure } from '@/api'
import {
  STYLE_BATCH,
  STYLE_PICTURES,
  cardStyles,
  defaultSort,
  dispatchTypes,
  pictureStyle,
} from '@/lib/const/orderFilter'
import { useAppStore } from '@/store/modules/app'
import { useSettingStore } from '@/store/modules/setting'
import type { Choice } from '@/types/app'
import type { OrderFilter } from '@/types/records'
import { service } from '@/utils/service'
import { useStoredFilter, withoutGone } from './storedFilter'

export interface ShopChoice {
  city: string
  shop_ids: string[]
  /** How many shops the choice covers. */
  shop_num: number
}

/** Adds an entry that removes the filter, if the service's list has none. */
export const withAll = (name: string, choices: Choice[] = []) =>
  !choices.length || choices.some(({ value }) => !value) ? choices : [{ name, value: '' }, ...choices]

/**
 * The stored filter of the order list. Batch mode ends with a restart. Whether cards are short or
 * detailed is a setting of the merchant; whether they show pictures is stored on the phone.
 */
export function loadFilter(): Required<OrderFilter> {
  const stored = withoutGone(service.getOrderFilterConfig())
  const { type, sort, source = '', city = '', dispatch = '', shop_id = '', shop_num } = stored
  const shops = Number(String(shop_id).split(',')[0]) > 0 ? String(shop_id) : ''
  const style = Number(useSettingStore().getSettingConfig.simple_show) || 0
  return {
    // Choosing pictures turned the short cards off. If these are on now, they were chosen later.
    type: style === 0 && Number(type) === STYLE_PICTURES ? STYLE_PICTURES : style,
    sort: sort && typeof sort === 'object' ? { subscribe: '1', ...sort } : { ...defaultSort },
    source,
    city,
    dispatch,
    shop_id: shops,
    shop_num: shop_num ?? (shops ? shops.split(',').length : 0),
  }
}

type Shops = Pick<Required<OrderFilter>, 'city' | 'shop_id' | 'shop_num'>

/** The title for the shops on show. `field` says which name of a single shop is preferred. */
export function nameShops({ city, shop_id, shop_num }: Shops, field: 'title' | 'title_simple') {
  const app = useAppStore()
  if (shop_num > 1) return `已选择${shop_num}家门店`
  const shop = app.getAccessShops.find(({ id }) => String(id) === shop_id)
  if (shop_id) return shop?.[field] || shop?.title || shop?.title_simple || '已选择1家门店'
  return app.getShopsCity.find(({ value }) => String(value) === city)?.name || '全部门店'
}

/**
 * The order list's filter, stored on the phone for each merchant. `onChange` runs when the list must show
 * other orders, `onStyle` when only the cards look different.
 */
export function useOrderFilter(onChange: () => void, onStyle: () => void) {
  const settings = useSettingStore()
  const app = useAppStore()

  const types = computed(() => {
    const { category = '' } = service.getMerchantInfo()
    const hasPictures =
      ['dangao', 'xianhua'].includes(category) && Number(settings.getSettingConfig.is_thumb) > 0
    return hasPictures ? [...cardStyles, pictureStyle] : cardStyles
  })
  const filters = reactive({
    ...loadFilter(),
    types,
    sources: computed(() => withAll('全部来源', app.orderConfig.source)),
    dispatchType: dispatchTypes,
  })

  function store() {
    const { type, sort, source, city, dispatch, shop_id, shop_num } = filters
    service.setOrderFilterConfig({ type, sort, source, city, dispatch, shop_id, shop_num })
  }

  async function saveStyle(field: string, val: number) {
    try {
      await settings.settingSubmit({ type: 'setting', field, val })
    } catch (error) {
      showFailure(error)
    }
  }

  /** Stores a choice from the filter panel. The panel itself has written a new sort order into `filters`. */
  function selectFilter(key: 'type' | 'sort' | 'source' | 'dispatch', value: string | number) {
    if (key === 'type') filters.type = Number(value)
    else if (key === 'source') filters.source = String(value)
    else if (key === 'dispatch') filters.dispatch = value
    store()
    if (key !== 'type') return onChange()
    onStyle()
    if (value === STYLE_BATCH) return
    void saveStyle('simple_show', value === STYLE_PICTURES ? 0 : Number(value))
    if (value === STYLE_PICTURES) void saveStyle('is_list_thumb', 1)
  }

  function onSelectShop({ city, shop_ids, shop_num }: ShopChoice) {
    Object.assign(filters, { city, shop_id: shop_ids.join(','), shop_num })
    store()
    onChange()
  }

  const { recheck } = useStoredFilter(filters, () => {
    store()
    onChange()
  })

  const shopTitle = computed(() => nameShops(filters, 'title_simple'))

  return { filters, shopTitle, selectFilter, onSelectShop, recheck }
}

export type OrderFilters = ReturnType<typeof useOrderFilter>['filters']
/** The part of the filter that is sent to the service. */
export type OrderQuery = Pick<OrderFilters, 'sort' | 'source' | 'city' | 'dispatch' | 'shop_id'>
