import type { GreetingCardItem, GreetingCardSettings } from '@/types/printer'
import { COULD_TYPE_CARD } from '@/lib/const/printer'
import { singleOrderOf } from '../orderList'
import { print, printingOf, serves } from '../printers'
import { refuse } from '../reply'
import { cardChoices, seedCardLayouts } from '../seed/greetingCards'
import { area, recordOf } from '../service'
import type { Merchant } from '../world'

/** With this error code the client opens the card settings, where a card box can be added. */
const NO_CARD_BOX = 6005

/** The box that prints a shop's greeting cards, preferably one that is online. Shop 0 stands for any shop. */
function cardBox(merchant: Merchant, shop: number | string) {
  const boxes = printingOf(merchant).boxes.filter(
    (box) => Number(box.type) === COULD_TYPE_CARD && (!Number(shop) || serves(box, shop)),
  )
  const box = boxes.find(({ printer_status }) => printer_status === 'online') ?? boxes[0]
  if (!box) throw refuse('请先绑定贺卡云盒', NO_CARD_BOX)
  return box
}

/** Greeting cards: an order's words, the layout, and printing. */
export default area(({ main, orders }) => {
  orders.post('/order/printcard/', (call): GreetingCardItem[] => {
    const { extra, user_remark, shop_id } = singleOrderOf(call, call.fields.id)
    cardBox(call.merchant, shop_id)
    const [words, from] = (extra[1] || extra[0] || user_remark || '').split(/(?=——)/)
    const items = words ? [{ text: words, font_size: 26 }] : []
    return from ? [...items, { text: from, font_size: 20, is_right: 1 }] : items
  })

  main.post('/printercard/getCardSettings/', ({ fields, merchant }) => {
    const layouts = merchant.part(seedCardLayouts)
    return {
      ...cardChoices,
      settings: layouts.get(fields.shop_id ?? '') ?? layouts.get('0'),
      shops: merchant.shops.map(({ id, title }) => ({ id, title })),
    }
  })

  main.post('/printercard/saveCardSetting/', ({ fields, merchant }) => {
    if (!(Number(fields.width) > 0 && Number(fields.height) > 0)) throw refuse('请设置贺卡尺寸')
    // `content` is stored as the JSON text that came in.
    merchant
      .part(seedCardLayouts)
      .set(fields.shop_id || '0', recordOf(fields) as unknown as GreetingCardSettings)
  })

  main.post('/printercard/cloudPrintCard/', (call) => {
    const { merchant } = call
    const { shop_id = '', order_id, content, number = '' } = call.fields
    const box = cardBox(merchant, shop_id)
    if (!content) return print(merchant, box, { kind: 'test', order: '' })
    if (!/^[1-5]$/.test(number)) throw refuse('打印数量有误')
    const order = singleOrderOf(call, order_id).id
    const card = { kind: 'card', order, content: JSON.parse(content) } as const
    return print(merchant, { ...box, number: Number(number) }, card)
  })
})
