import { toRaw } from 'vue'
import { useRouter } from 'vue-router'
import type { Fields } from '@/api/HttpRequest'
import { chooseTargets } from '@/components/goods/publish/chooseTargets'
import { getShopGroups, shopsOf } from '@/components/goods/publish/shopGroups'
import { forgetMade } from '@/components/goods/standardGoods'
import { lostChanges } from '@/composables/lostChanges'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { useBack, useBackTo } from '@/composables/useBack'
import { useLook } from '@/composables/useLook'
import { useSubmit } from '@/composables/useSubmit'
import { useGoodsFormStore } from '@/store/modules/goodsForm'
import type { GoodsForm } from '@/types/goods'
import type { Failure } from '@/types/reply'
import { listOf } from '@/utils/data'
import { whileHere } from '@/utils/layers'
import { wait } from '@/utils/timing'
import { $toast, underMask } from '@/utils/toast'
import { findFault, findLengthFault } from './goodsChecks'
import { fieldsToSend, fillForm } from './goodsRecord'
import { mergeGoods } from './mergeGoods'
import type { EditedGoods } from './useGoodsForm'

/** Codes for the service: `price_status` for "保存至待提交" and "提交审核", and `save_status` to publish. */
const UNSENT = 4
const IN_REVIEW = 1
const PUBLISH = 3

/** Saves the goods item in the form, and publishes it if asked. After a refusal the form stays as it is. */
export function useGoodsSave({ form, loaded, limits, photos }: EditedGoods) {
  const store = useGoodsFormStore()
  const { isSending, submit } = useSubmit()
  const back = useBack()
  const toCatalogue = useBackTo('goodsList')
  const router = useRouter()
  const look = useLook(() => router.push({ name: 'goodsList' }), back)

  function check(fault?: string) {
    const chosen = { categories: store.getGoodsCategory.length, channels: store.getCheckedChannels.length }
    const message = fault || findFault(form, chosen, photos.uploading.value)
    if (message) throw { message } satisfies Failure
  }

  const lost = lostChanges()
  /** Saves a stored goods item without taking back what others have changed while the form was open. */
  async function update(stored: GoodsForm, more?: Fields, published?: string[]) {
    const record = await store.initGoodsDetail(form.id)
    // A store's price from a save without an answer may wait for approval, as `origin_price`. Put back, the price equals
    // the current one: the service replaces the waiting one only if that is in `base_skus`.
    for (const sku of listOf(record.skus)) if (lost.has(`${sku.id}.price`)) sku.price = sku.origin_price
    const now = fillForm(record)
    const [unit] = store.goodsUnitData
    const { goods, changed } = mergeGoods({
      // Through the reactive record, reading many SKUs takes several times as long.
      form: toRaw(form),
      loaded: stored,
      now,
      isLost: lost.has,
      published,
      unit,
    })
    const fields = fieldsToSend(goods, more)
    // Many SKUs take long to compare, and long to send: in two steps they hold up the page half as long.
    await wait(0)
    await lost.save(changed, () => store.goodsSubmit(fields))
  }

  async function send(more?: Fields, published?: string[]) {
    const stored = loaded.data?.stored
    const ask = () =>
      underMask(async () => {
        await (stored ? update(stored, more, published) : store.goodsSubmit(fieldsToSend(form, more)))
        forgetMade()
      })
    await (stored ? ask() : sendOrWarn(ask, '商品列表', look))
  }

  const save = (isUnsent = false) =>
    submit(async () => {
      check(findLengthFault(form, limits.value))
      await send(isUnsent ? { price_status: UNSENT } : {})
      toCatalogue()
    })

  const handIn = () =>
    submit(async () => {
      check()
      await send({ price_status: IN_REVIEW, save_status: PUBLISH })
      toCatalogue()
    })

  /** Loads what the question about the shops needs. Who has left the form by then believes that it was saved. */
  const read = <T>(ask: () => Promise<T>) =>
    whileHere(underMask(ask)).catch((reason) => {
      if (reason === 'close') $toast('商品未保存，请重新操作')
      throw reason
    })

  const publish = () =>
    submit(async () => {
      check()
      // A copy has no id yet, so none of the shops that sell the original are chosen at first.
      const groups = await read(() => getShopGroups(form.id || ''))
      const own = Object.keys(form.source_cate_map).filter((tag) => groups[tag])
      if (!own.length) {
        // The last shop may have been unbound meanwhile. Then `check` asks for a platform, and the form's
        // field for it leads to binding a shop.
        await read(store.getChannelList)
        check()
        throw { message: '当前门店分组中没有所选渠道的店铺' } satisfies Failure
      }
      const targets = await chooseTargets(Object.fromEntries(own.map((tag) => [tag, groups[tag]!])))
      const hasTarget = (tag: string) => shopsOf({ tag: groups[tag]! }).some(({ id }) => targets.includes(id))
      await send({ save_status: PUBLISH, targets }, own.filter(hasTarget))
      back()
    })

  return { isSending, save, handIn, publish }
}
