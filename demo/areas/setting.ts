import { refuse } from '../reply'
import { area } from '../service'
import { printerSetting, saveSetting, settingOf } from '../setting'
import type { Merchant } from '../world'
import { seedTabs } from '../seed/tabs'

export default area(({ main }, world) => {
  main.get('/setting/index/', ({ session }) => settingOf(session))

  main.post('/setting/submit/', ({ fields, session }) => {
    if (!fields.type || !fields.field) throw refuse('缺少设置项')
    return saveSetting(world, session, fields.type, fields.field, fields.val ?? '')
  })

  main.post('/printer/printerSettingSubmit/', ({ fields, merchant }) => {
    printerSetting(merchant)[fields.field!] = Number(fields.val)
    return {}
  })

  const tabs = (merchant: Merchant) => merchant.part(seedTabs)

  main.post('/setting/getOrderTabs/', ({ merchant }) => tabs(merchant))

  main.post('/setting/setOrderTabsSort/', ({ fields, merchant }) => {
    const wanted = (fields.tabs ?? '').split(',')
    tabs(merchant).sort((a, b) => wanted.indexOf(a.value) - wanted.indexOf(b.value))
    return {}
  })
})
