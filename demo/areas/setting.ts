import { getModeTypeOptionByVal, modeTypeOptionsMap, type SendModeType } from '@/lib/const/setting_delivery'
import type { OrderTab } from '@/types/setting'
import { refuse } from '../reply'
import { needAccess } from '../rights'
import { seedTabs } from '../seed/tabs'
import { area } from '../service'
import { saveSetting, settingOf } from '../setting'
import type { Merchant } from '../world'

export default area(({ main }) => {
  main.get('/setting/index/', ({ session }) => settingOf(session))

  main.post('/setting/submit/', ({ fields, session }) => {
    if (!fields.type || !fields.field) throw refuse('缺少设置项')
    return saveSetting(session, fields.type, fields.field, fields.val ?? '')
  })

  /** Which tabs the order list has depends on the merchant's settings. */
  const shownTabs = (merchant: Merchant) => {
    const { show_subscribe, show_media, auto_confirm, show_meal_type } = merchant.setting
    const hidden = [
      !Number(show_subscribe) && 'subscribe',
      !Number(show_media) && 'media',
      Number(auto_confirm) && 'created',
    ]
    const titles: Record<string, string> = Number(show_meal_type) === 2 ? { meal: '待拣货' } : {}
    if (Number(auto_confirm)) titles.confirm = '新订单'
    return merchant
      .part(seedTabs)
      .filter(({ value }) => !hidden.includes(value))
      .map((tab) => ({ ...tab, title: titles[tab.value] ?? tab.title }))
  }

  main.post('/setting/getOrderTabs/', ({ merchant }) => shownTabs(merchant))

  main.post('/setting/setOrderTabsSort/', ({ account, fields, merchant }) => {
    needAccess(account, 15)
    const wanted = (fields.tabs ?? '').split(',')
    const place = ({ value }: OrderTab) => (wanted.includes(value) ? wanted.indexOf(value) : wanted.length)
    merchant.part(seedTabs).sort((a, b) => place(a) - place(b))
    return {}
  })

  /** Saves how many courier companies are called for an order, and in which way. */
  main.post('/setting/saveDeliveryMode/', ({ account, fields, session }) => {
    needAccess(account, 49)
    const { type, ...choice } = fields
    const modes = modeTypeOptionsMap[type as SendModeType]
    if (!modes) throw refuse('发单类型不存在')
    if (!getModeTypeOptionByVal(modes, choice.mode)) throw refuse('请选择发单模式')
    for (const field of ['mode', 'checked', 'interval_time']) {
      saveSetting(session, 'delivery_setting', `${type}_${field}`, choice[field] || '0')
    }
    return {}
  })
})
