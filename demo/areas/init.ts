/*
 * Serves the start of the client: it records where a phone can be reached, then delivers the
 * settings, account and feature switches that the client works with.
 */
import { area } from '../service'
import { printerSetting, settingOf } from '../setting'

export default area(({ main }, world) => {
  // A phone says at every start under which push client id it can be reached.
  main.open.post('/init/init/', ({ fields, session }) => {
    // Without a session or push client id nothing is recorded, but the call still succeeds, since
    // a phone also starts signed out.
    if (session && fields.cid) world.announce(session, fields.cid)
    return {}
  })

  main.post('/init/initSetting/', ({ account, merchant }) => ({
    setting: settingOf({ account, merchant }),
    account,
    plugin: { picking_helper_status: 1 },
    icon: { src: '/demo/static/icons.js?v=1' },
    map_config: { platform: 'plain', is_map_sdk: 1 },
    transfer: { transfer_open: 1 },
    printer: printerSetting(merchant),
    is_manager: account.type === '1' ? 1 : 0,
    is_show_take_goods: 1,
    is_show_media: true,
    is_create_order_limit: false,
  }))
})
