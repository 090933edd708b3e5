/*
 * Lists a shop's goods by category and page, and stores which of them a label printer prints. The
 * printer is found by the id of its layout, so the printer must have been saved before.
 */
import type { LabelGoodsMap } from '@/types/printer'
import { goodsOfShop, isInCategory, named, pageOfGoods, sortingOf } from '../channelGoods'
import { printingOf } from '../printers'
import { found } from '../reply'
import { area } from '../service'

/** Which goods a label printer prints labels for. */
export default area(({ main, orders }) => {
  orders.post('/printer/labelChannelGoods/', (call) => {
    const { id, category } = call.fields
    const rows = goodsOfShop(call, id).filter((each) => isInCategory(each, category))
    const { goods, ...page } = pageOfGoods(rows, call.fields)
    return {
      ...page,
      goods: goods.map(({ id: goodsId, source_id, name }) => ({ id: goodsId, source_id, name })),
    }
  })

  main.post('/printer/saveLabelGoods/', ({ fields, merchant }) => {
    const printer = found(
      printingOf(merchant).labels.find(({ tpl }) => String(tpl.id) === fields.tpl_id),
      '请先保存打印机',
    )
    const goods: LabelGoodsMap = JSON.parse(fields.goodSpuIds ?? '{}')
    const { shops } = sortingOf(merchant)
    // The result of `named` isn't used. The call can only stop the request by throwing, so it has
    // to come before the printer is changed.
    for (const [shop, ids] of Object.entries(goods)) named(shops.get(Number(shop)) ?? [], ids, 'source_id')
    // Turns {"3": ["a"], "5": ["b"]} into [{"3": ["a"]}, {"5": ["b"]}]. The former choice is
    // replaced as a whole.
    printer.goods = { goods: Object.entries(goods).map(([shop, ids]) => ({ [shop]: ids })) }
  })
})
