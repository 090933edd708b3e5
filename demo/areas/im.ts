import { platforms } from '../seed/channels'
import { area } from '../service'

export default area(({ im }) => {
  im.any('/app/init/', ({ account, merchant }) => ({
    is_admin: account.type === '1' ? 1 : 0,
    channel: merchant.channels.map(({ id, name, tag, shop_id }) => ({ id, name, tag, shop_id })),
    platform: [...new Set(merchant.channels.map(({ tag }) => tag))].map((tag) => ({
      tag,
      name: platforms[tag],
    })),
    smiley: ['😊', '👍', '🙏', '🎂', '🌹', '🎉'],
    send_media_channel: ['velmora', 'eleme'],
  }))

  // One customer waits in each shop.
  im.any('/im/notify/', ({ merchant }) => ({ unread: merchant.shops.length, system: 1 }))
})
