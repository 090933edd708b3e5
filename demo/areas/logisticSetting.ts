/*
 * Lists the courier companies of a shop, and reads and changes their order and settings. Calls
 * about one company find its account through `accountFor`, which also checks the right, so their
 * handlers don't repeat that check. Calls that submit a form or release a company go through
 * `bindingFor`, which adds a comparison of binding ids; calls that only read settings do without
 * it. The order belongs to the shop as a whole, so its two calls need no account.
 */
import { bindingId, providerList, releaseProvider } from '../logisticBinding'
import {
  saveOrder,
  saveProviderSetting,
  providerSettingOf,
  sortModes,
  sortProviders,
  templateOf,
} from '../logisticSetting'
import { found, refuse } from '../reply'
import { needProviders } from '../rights'
import { dearServices } from '../seed/logisticSetting'
import { area, type Call } from '../service'
import { accountOf } from '../wallets'

/**
 * `tag` falls back to the field of that name, also when a caller passes undefined, as the release
 * call does if `channel` is missing.
 */
function accountFor({ merchant, account, fields }: Call, tag = fields.tag ?? '') {
  needProviders(account)
  return found(accountOf(merchant, Number(fields.shop_id), tag), '门店未绑定该配送')
}

/** The binding that a call wants to change. It is refused if the shop has bound a new account meanwhile. */
function bindingFor(call: Call, tag?: string) {
  const account = accountFor(call, tag)
  // A missing `id` becomes NaN, which equals nothing, so the call is refused too.
  if (Number(call.fields.id) !== bindingId(account)) throw refuse('配送账号已变化，请重新打开')
  return account
}

/** The courier companies of a shop, their order and their settings. */
export default area(({ main }) => {
  main.get('/logistic/list/', (call) => {
    needProviders(call.account)
    const id = Number(call.fields.id)
    // Only the bound companies have an order of their own; the other groups go out as they come.
    const { bind = [], ...others } = providerList(call, id)
    return { bind: sortProviders(call.merchant, id, bind), ...others }
  })

  main.post('/logistic/getSortSetting/', ({ merchant, account, fields }) => {
    needProviders(account)
    return sortModes(merchant, Number(fields.shop_id))
  })

  main.post('/logistic/setSortSetting/', ({ merchant, account, fields }) => {
    needProviders(account)
    const { shop_id, mode, ids = '' } = fields
    // '3,1,2' becomes [3, 1, 2]. Without the filter a missing `ids` would become the number 0.
    saveOrder(merchant, Number(shop_id), Number(mode), ids.split(',').filter(Boolean).map(Number))
  })

  main.post('/logistic/settingTpl/', (call) => templateOf(call.merchant, accountFor(call)))
  main.post('/logistic/settingData/', (call) => providerSettingOf(call.merchant, accountFor(call)))

  main.post('/logistic/ckSubmit/', (call) => {
    const { field = '' } = call.fields
    const setting = providerSettingOf(call.merchant, bindingFor(call))
    // Only a service that is being switched on counts: if 'a,b' is sent and `a` is already on,
    // just `b` can bring up its tip.
    const isNew = (service: string) => field.split(',').includes(service) && !Number(setting[service])
    const tips = dearServices.filter((service) => isNew(service.field)).map(({ tip }) => tip)
    // Nothing is saved here. `success` is false when there are tips to show, and saving takes a
    // separate call to "/settingSubmit/".
    return { success: !tips.length, tip: tips.join('') }
  })

  main.post('/logistic/settingSubmit/', (call) => {
    const { field = '', val = '' } = call.fields
    saveProviderSetting(call.merchant, bindingFor(call), field, val)
  })

  main.post('/logistic/release/', (call) => {
    // This call names the company in `channel`, not in `tag`.
    releaseProvider(call.merchant, bindingFor(call, call.fields.channel))
  })
})
