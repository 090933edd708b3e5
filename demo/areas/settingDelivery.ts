/*
 * Saves how couriers are called for one type of sending, after checking the account's right and
 * the choice.
 */
import { getModeTypeOptionByVal, modeTypeOptionsMap, type SendModeType } from '@/lib/const/setting_delivery'
import { refuse } from '../reply'
import { needAccess } from '../rights'
import { area } from '../service'
import { saveSetting } from '../setting'

export default area(({ main }) => {
  /** To how many couriers' companies orders go, and how. */
  main.post('/setting/saveDeliveryMode/', ({ account, fields, session }) => {
    needAccess(account, 49)
    const { type, ...choice } = fields
    const modes = modeTypeOptionsMap[type as SendModeType]
    // Type and mode are both checked before the loop saves anything, so a refused call changes
    // none of the three settings.
    if (!modes) throw refuse('发单类型不存在')
    if (!getModeTypeOptionByVal(modes, choice.mode)) throw refuse('请选择发单模式')
    for (const field of ['mode', 'checked', 'interval_time']) {
      saveSetting(session, 'delivery_setting', `${type}_${field}`, choice[field] || '0')
    }
    return {}
  })
})
