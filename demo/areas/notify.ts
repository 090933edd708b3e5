/*
 * Serves what the notification parts of the app ask for: order counts per tab, a sound, a fixed
 * dialog and the text of a suggestion. The counts are worked out from the visible orders on each
 * request, while the dialog and suggestions are constants of this module.
 */
import { countTabs, visibleOrders } from '../orderList'
import { found } from '../reply'
import { area } from '../service'
import { chime } from '../sound'

const notice = {
  id: 21,
  title: '节假日配送提醒',
  content: '<p>节日期间订单较多，建议提前开启<b>自动呼叫配送</b>，并保持配送余额充足。</p>',
  buttons: [
    { type: 'DEFAULT', text: '知道了' },
    { type: 'PRIMARY', text: '去设置', event: { type: 'JUMP', url: '/setting/delivery' } },
  ],
}

/** What the suggestion notices say, by the `msg_id` of their push. */
const suggestions: Record<string, object> = {
  '1': {
    position: 'BOTTOM',
    tips_title: '一键发单',
    simple_title: '开启一键发单，处理订单快一倍',
    icon: 'order-delivery',
    title: '订单太多忙不过来？',
    desc: '开启一键发单后，系统自动选择最便宜的配送，无需逐单询价。',
    cover: '/demo/static/goods/cup-1.svg',
    buttons: [
      { text: '暂不需要', type: 'DEFAULT', event: {} },
      { text: '去开启', type: 'PRIMARY', event: { type: 'JUMP', url: '/setting/delivery/quick' } },
    ],
  },
}

export default area(({ main, orders }) => {
  /** How many orders stand under each tab. */
  orders.get('/notify/index/', ({ fields, merchant, account, root }) =>
    countTabs(merchant, visibleOrders(merchant, account, root === 'eleme', fields)),
  )

  main.file('/notify/audio/', () => chime())
  main.post('/notify/dialog/', () => notice)
  // A missing msg_id is looked up as an empty key, which has no entry, so it takes the same path
  // as an unknown id.
  main.get('/notify/msg/', ({ fields }) => found(suggestions[fields.msg_id ?? ''], '消息不存在'))
})
