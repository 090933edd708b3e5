import { computed, ref } from 'vue'
import { $api } from '@/api'
import { useScan } from '@/components/scan/useScan'
import { today } from '@/components/kit/calendar'
import { isOn } from '@/composables/pageInput'
import { pickDateRange, pickOne } from '@/composables/pickers'
import { useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { API_GOODS } from '@/config/settings'
import { useGoodsStore } from '@/store/modules/goods'
import { useGoodsFormStore } from '@/store/modules/goodsForm'
import { level } from '@/styles/tokens'
import type { GoodsSku } from '@/types/goods'
import { deepClone } from '@/utils/data'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'
import { clearActivity, isBelowZero, isMissing, type ActivityTag } from './activities'

export interface SkuInput {
  /** The SKU to change, or "add". */
  sku: GoodsSku | 'add'
  /** Index of the SKU in the goods item's list. */
  index: number | string
  /** Whether the SKU needs a name, because the goods item has other SKUs. */
  nameShow: unknown
}

/** Returns a message if the SKU can't be saved. */
export function findSkuFault({ name, price, stock, extras, weight }: GoodsSku, isNamed: boolean) {
  if (isNamed && isMissing(name)) return '请填写名称'
  const numbers = { 价格: price, 库存: stock, 起购数: extras.min_buy, 重量: weight }
  for (const [label, value] of Object.entries(numbers)) {
    if (isMissing(value)) return `请填写${label}`
    if (isBelowZero(value)) return `请正确填写${label}`
  }
}

/** The service may add a time after the day. */
const dayOf = (stored: unknown) => (Number(stored) === 0 ? '' : String(stored ?? '').split(' ')[0]!)

/** Form for a SKU of the goods item that is being edited. "保存" writes the SKU into that goods item. */
export function useSku({ sku: given, index, nameShow }: SkuInput) {
  const store = useGoodsFormStore()
  const { startScan } = useScan()
  const back = useBack()

  const isNew = given === 'add'
  const isNamed = isOn(nameShow)
  const sku = ref<GoodsSku>(isNew ? store.skuTpl() : deepClone(given))

  /** Whether the chain sets the promotion prices for its stores. */
  const chain = useLoad(async () => !!(await $api.call(`${API_GOODS}/goods/priceChainMerchant/`)).data)
  const hasActivityPrices = computed(() => !chain.data && useGoodsStore().mayStore('power_act', true))

  const units = Object.values(store.goodsUnitData)
  const unit = computed(() => sku.value.weight_unit || (units[0] ?? ''))
  async function chooseUnit() {
    const { label } = await pickOne({
      title: '商品单位',
      itemData: Object.fromEntries(units.map((each) => [each, each])),
      value: sku.value.weight_unit,
      zIndex: level.sheet,
    })
    sku.value.weight_unit = label
  }

  const period = computed(() => {
    const days = [dayOf(sku.value.act_stime), dayOf(sku.value.act_etime)]
    return days.every(Boolean) ? days.join(' 至 ') : ''
  })
  async function choosePeriod() {
    const [start, end] = await pickDateRange({
      steps: [
        { title: '开始时间', value: dayOf(sku.value.act_stime) },
        { title: '结束时间', value: dayOf(sku.value.act_etime) },
      ],
      min: today(),
    })
    Object.assign(sku.value, { act_stime: start!.text, act_etime: end!.text })
  }

  async function setActivityPrice(tag: ActivityTag) {
    /** Also in the goods item: a promotion has ended even if the user leaves this page without "保存". */
    function clear() {
      clearActivity(sku.value, tag)
      if (!isNew) clearActivity(given, tag)
    }
    sku.value = await openSheet<GoodsSku>((sheet) => ({
      id: 'page-popup',
      title: '设置活动价',
      titleCenter: true,
      component: () => import('./ActivityPrice.vue'),
      options: { sku: sku.value, tag, isCopy: !store.form.id, clear },
      events: { saved: sheet.answer, stopped: () => sheet.close() },
      zIndex: level.sheet,
    }))
  }

  async function scanCode() {
    const { code } = await startScan({
      title: '扫码添加',
      tips: '对准商品条形码',
      tipsAt: 0.3,
      formats: ['ean13', 'code128', 'upcE', 'upcA'],
      manual: '手动输入条形码',
    })
    sku.value.upc = code
  }

  let isSaved = false
  function save() {
    // A second tap can still hit the button while the page slides away.
    if (isSaved) return
    const { skus } = store.form
    const fault = findSkuFault(sku.value, isNamed)
    if (fault) return $toast(fault)
    if (isNew && skus.some(({ name }) => name === sku.value.name)) return $toast('该规格名已存在')
    sku.value.weight_unit = unit.value
    if (isNew) skus.push(sku.value)
    else skus[Number(index)] = sku.value
    isSaved = true
    back()
  }

  return {
    sku,
    isNew,
    isNamed,
    hasActivityPrices,
    unit,
    chooseUnit,
    period,
    choosePeriod,
    setActivityPrice,
    scanCode,
    save,
  }
}
