import type { ServiceConversation } from '@/types/im'
import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import { showOrder } from '../orderList'
import { everyOrder } from '../orders'
import { found } from '../reply'
import { area } from '../service'

export default area(({ im }) => {
  im.any('/app/init/', ({ account, merchant }) => ({
    is_admin: account.type === '1' ? 1 : 0,
    channel: merchant.channels.map(({ id, name, tag, shop_id }) => ({ id, name, tag, shop_id })),
    platform: [...new Set(merchant.channels.map(({ tag }) => tag))].map((tag) => ({
      tag,
      name: CHANNEL_NAME_MAP[tag],
    })),
    smiley: ['😊', '👍', '🙏', '🎂', '🌹', '🎉'],
    send_media_channel: ['velmora', 'eleme'],
  }))

  // One customer waits in each shop.
  im.any('/im/notify/', ({ merchant }) => ({ unread: merchant.shops.length, system: 1 }))

  /** A chat about an order. Its id comes without the "e" of the second back end: the platform tells which it is. */
  im.post('/App/CallIM/', ({ fields, merchant }): ServiceConversation => {
    const meant = everyOrder(merchant).filter(({ id }) => id.replace('e', '') === fields.id)
    const order = found(
      meant.find(({ channel_tag }) => channel_tag === fields.channel_tag) ?? meant[0],
      '订单不存在',
    )
    const { real_name, nick_name } = showOrder(merchant, order)
    const channel = merchant.channels.find(
      ({ tag, shop_id }) => tag === order.channel_tag && shop_id === order.shop_id,
    )
    return {
      id: Number(order.id.replace('e', '')) * 10,
      channel_id: channel?.id,
      channel_tag: order.channel_tag,
      channel_name: order.channel_name,
      source_id: `u${order.phone.slice(-4)}`,
      open_receive_id: `r${order.phone.slice(-4)}`,
      session_id: `s${order.id}`,
      order_source_id: order.source_sn,
      name: nick_name,
      real_name,
      gender: order.real_name.endsWith('女士') ? 2 : 1,
      tail_num: order.phone.slice(7, 11),
      last_msg_id: 0,
    }
  })
})
