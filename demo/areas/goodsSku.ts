/*
 * Ends a running activity of one SKU on one platform, as a task, and tells whether the account has
 * the super price power. `running` is asked twice: at once, to refuse a pointless call, and again
 * in the piece, as the activity may have ended by then.
 */
import { _skuTpl } from '@/lib/const/goodsTemplate'
import type { GoodsSku } from '@/types/goods'
import { catalogueOf, needPresent, needRight, needUnlocked, note, powerOf } from '../goods'
import { startTask } from '../goodsTasks'
import { found, refuse } from '../reply'
import { area } from '../service'

export default area(({ goods: service }) => {
  service.post('/goods/priceChainMerchant/', (call) => !!powerOf(call).isSuperPrice)

  service.post('/goods/stopAct/', (call) => {
    const { skusId, channel = '' } = call.fields
    const isMeant = ({ id }: GoodsSku) => String(id) === skusId
    const goods = found(
      catalogueOf(call.merchant).goods.find(({ skus }) => skus.some(isMeant)),
      '规格不存在',
    )
    needRight(call, 'power_act')
    needUnlocked(call, goods)
    const running = () => {
      // The SKU is looked up anew each time, as the goods' list may have changed between the call
      // and the piece.
      const sku = goods.skus.find(isMeant)
      if (!sku?.act_source_id[channel]) throw refuse('活动不存在或已结束')
      return sku
    }
    const { name } = running()
    startTask(call, {
      title: '结束活动',
      description: [goods.name, name].filter(Boolean).join(' '),
      pieces: () => [
        () => {
          needPresent(call, goods)
          const { act_source_id, act_price, act_quota } = running()
          // A fresh template supplies the blank price and quota for this platform; other
          // platforms' activities stay untouched.
          const none = _skuTpl()
          delete act_source_id[channel]
          // Left there, the price would begin a new activity when the goods is saved next time.
          act_price[channel] = none.act_price[channel]!
          act_quota[channel] = none.act_quota[channel]!
          note(call, goods, '结束活动')
        },
      ],
    })
  })
})
