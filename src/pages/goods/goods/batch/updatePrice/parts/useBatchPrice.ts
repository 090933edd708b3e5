import { useRouter } from 'vue-router'
import { batchSyncPrice } from '@/components/goods/goodsActions'
import { taskSubmit, useStartTask, useTaskStarted } from '@/components/goods/publish/startTask'
import { openSelector, pickOne } from '@/composables/pickers'
import { pageInput } from '@/composables/pageInput'
import { useBack } from '@/composables/useBack'
import { useGoodsStore } from '@/store/modules/goods'
import { useGoodsFormStore } from '@/store/modules/goodsForm'
import type { BatchPrice } from '@/types/goods'
import { changeOf, priceWays } from './priceChange'

const types: BatchPrice['price_type'][] = ['涨价', '降价']
const ranges = [
  { value: '指定店铺', name: '指定店铺', tips: '针对店铺进行全部商品的价格调整' },
  { value: '指定商品', name: '指定商品', tips: '针对指定商品进行价格调整，可选多个平台、店铺' },
] as const

/** Price change for many goods: how, for which goods and in which shops. The service runs it as one task. */
export function useBatchPrice() {
  const router = useRouter()
  const goods = useGoodsStore()
  const form = useGoodsFormStore()
  const { isSending, submit } = taskSubmit

  function forgetScope() {
    for (const type of ['shop', 'goods'] as const) goods.setPriceScope({ type, ids: [] })
  }
  function forget() {
    form.resetBatchPrice()
    forgetScope()
  }
  // Opened anew, the form is for another change: it doesn't name the goods and shops that were chosen earlier, so these
  // mustn't get its price. The new record is told apart from one that is still on its way.
  form.BatchPrice = { ...form.BatchPrice, priceRange: '' }
  forgetScope()

  const back = useBack()
  const startTask = useStartTask(() => {
    forget()
    back()
  })
  const showStarted = useTaskStarted('push')

  async function chooseType() {
    const value = types.indexOf(form.BatchPrice.price_type)
    const { key } = await pickOne({ title: '选择类型', itemData: types, value })
    form.BatchPrice.price_type = types[Number(key)]!
  }

  async function chooseWay() {
    const { price_way: value } = form.BatchPrice
    const { key } = await pickOne({ title: '选择方式', itemData: priceWays, value })
    form.BatchPrice.price_way = Number(key)
  }

  async function chooseRange() {
    const { value } = await openSelector({
      title: '改价范围',
      value: form.BatchPrice.priceRange,
      options: [...ranges],
    })
    form.BatchPrice.priceRange = value
    // Forget what was chosen earlier: it was for another change, or the choice wasn't finished. With "指定商品"
    // the shops of the last choice stay, because the service expects them.
    const isForShops = value === '指定店铺'
    goods.setPriceScope({ type: isForShops ? 'shop' : 'goods', ids: [] })
    const change = changeOf(form.BatchPrice)
    await router.push(
      isForShops
        ? pageInput('ShopsSelector', { ...change, sync: '0' })
        : pageInput('goodsSelector', { ...change }),
    )
  }

  /**
   * Ids of the chosen goods; empty for all goods of the chosen shops. If goods are chosen, the service checks
   * whether shops are missing.
   */
  function chosenGoods({ priceRange }: BatchPrice) {
    if (priceRange === '指定店铺') {
      if (!goods.checkedShopsIds.length) throw { message: '请选择具体指定店铺' }
      return []
    }
    if (!priceRange || !goods.checkedGoodsIds.length) throw { message: '请选择具体指定商品' }
    return goods.checkedGoodsIds
  }

  const confirm = () =>
    submit(async () => {
      const change = form.BatchPrice
      if (!Number(change.price)) throw { message: '请正确输入改价幅度' }
      const ids = chosenGoods(change)
      await startTask(() => batchSyncPrice(goods.checkedShopsIds, ids, change))
      // If the user has left by the back icon, the form may already hold another price change.
      if (form.BatchPrice === change) forget()
      showStarted()
    })

  /** For the back icon. While the change is being sent, the user may stay, and needs it again if it is refused. */
  const leave = () => isSending.value || forget()

  return { form, isSending, leave, chooseType, chooseWay, chooseRange, confirm }
}
