/*
 * Binds courier companies to a shop through a web page, a form with an SMS code, another shop's
 * account or the one way a company prescribes. `authInfo` offers the ways and remembers the shop
 * for the session, because `mainShops` asks without naming it. Calls that check a code need an
 * earlier `/logistic/sms/` for the same number. The binding itself is left to `bindOldAccount` and
 * `bindProvider`, which run only after the checks have passed.
 */
import type { AuthInfo, LogisticDetail, MainShop } from '@/types/logistic'
import { openBindingPage } from '../channelBinding'
import { bindOldAccount, bindProvider, entryOf, providerOf } from '../logisticBinding'
import { found, refuse } from '../reply'
import { needProviders } from '../rights'
import { registerTemplate } from '../seed/logisticRegister'
import { isAggregated, isJuhe, seedWallets } from '../seed/logistics'
import { authDetails, authModes } from '../seed/providerAuth'
import { area, type Call } from '../service'
import { smsCode } from '../session'
import { shopWith } from '../shops'
import { accountOf } from '../wallets'
import type { Session } from '../world'

/** The page that binds this courier company shows its advert, an offer for new merchants. */
const ADVERTISED = 'haoji'
/**
 * A mobile number has eleven digits and starts with 1. A missing one counts as empty and fails.
 */
const isMobile = (text = '') => /^1\d{10}$/.test(text)

/** How courier companies are bound to a shop. */
export default area(({ main }, world) => {
  /** The phone numbers to which a code was sent. */
  const asked = new Set<string>()

  const shopOf = ({ merchant, account, fields }: Call) => {
    // The right is tested before the shop is looked up, so calls that go through here are refused
    // early.
    needProviders(account)
    return shopWith(merchant, fields.shop_id)
  }

  /** The shop for which a phone has last asked how to bind a courier company: its next question doesn't name it. */
  const asking = new WeakMap<Session, number>()

  /** The merchant's shops that have another account of their own with the courier company than this shop. */
  function mainShops({ merchant }: Call, tag: string, shop_id = 0): MainShop[] {
    const { providers } = merchant.part(seedWallets)
    const own = accountOf(merchant, shop_id, tag)?.id
    // Leaves out aggregated accounts and the account that this shop already uses. If the shop has
    // none, `own` is undefined and excludes nothing.
    const holders = providers.filter((each) => each.tag === tag && !isJuhe(each) && each.id !== own)
    return merchant.shops
      .filter(({ id }) => holders.some((each) => each.shop_id === id))
      .map(({ id, title, address, address_detail }) => ({
        id,
        name: title,
        address: address + address_detail,
      }))
  }

  function checkCode(mobile = '', code = '') {
    // The code is the same for all numbers, so this is what ties it to a number that asked for
    // one.
    if (!asked.has(mobile)) throw refuse('请先获取验证码')
    if (code !== smsCode) throw refuse('验证码错误')
  }

  main.post('/logistic/authInfo/', (call): AuthInfo => {
    const shop = shopOf(call)
    const provider = providerOf(call.fields.tag)
    const { tag, name } = provider
    // Kept for the later `/logistic/mainShops/` call. Asking about another shop overwrites it, and
    // the weak map lets the entry go with the session.
    asking.set(call.session, shop.id)
    const isBound = !!accountOf(call.merchant, shop.id, tag)
    // Companies without aggregated delivery lose that way, and a shop that is already bound can't
    // register again. A condition that doesn't hold leaves false in the list, which matches no
    // tag.
    const hidden = [!isAggregated(provider) && 'auth_with_juhe', isBound && 'auth_with_register']
    const modes = authModes(tag, name).filter((mode) => !hidden.includes(mode.tag))
    // Two ways need more than the table holds: the page gets an address made for this shop, and
    // registration gets its form. `is_share` is the number of shops whose account could be shared,
    // so 0 means none.
    return {
      auth_mode: modes.map((mode) => {
        if (mode.tag === 'auth_with_url')
          return { ...mode, auth_url: openBindingPage(world, call, { tag, shop_id: shop.id }) }
        return mode.tag === 'auth_with_register' ? { ...mode, auth_tpl: registerTemplate(tag) } : mode
      }),
      bd: tag === 'shunfeng' ? { phone: '13900009533', btn_text: '联系业务经理' } : {},
      is_share: mainShops(call, tag, shop.id).length,
      mobile: shop.mobile,
    }
  })

  main.get('/logistic/detail/', (call): LogisticDetail => {
    const shop = shopOf(call)
    const provider = providerOf(call.fields.logistic)
    const { tag, name, auth_type } = provider
    // Only companies without an `auth_type` or with "THIRD_AUTH" are bound on a page. For the
    // others no page is opened and the address stays empty.
    const hasPage = !auth_type || auth_type === 'THIRD_AUTH'
    // The details of the company are spread after the common fields and replace those of the same
    // name. A company without details adds nothing.
    return {
      tag,
      name,
      icon_name: entryOf(call, shop.id, provider).icon_name,
      auth_type,
      url: hasPage ? openBindingPage(world, call, { tag, shop_id: shop.id }) : '',
      ...authDetails[tag],
      advert:
        tag === ADVERTISED
          ? {
              link_url: `${call.origin}/demo/site/help/topic/`,
              image_url: `${call.origin}/demo/static/banner/${name}新客立减`,
            }
          : {},
    }
  })

  main.post('/logistic/bindURL/', (call) => {
    const shop_id = shopOf(call).id
    return { url: openBindingPage(world, call, { tag: providerOf(call.fields.tag).tag, shop_id }) }
  })

  main.post('/logistic/sms/', ({ fields: { mobile = '' } }) => {
    if (!isMobile(mobile)) throw refuse('手机号格式不正确')
    // Remembering the number is all that happens here; `checkCode` looks for it later.
    asked.add(mobile)
    return 1
  })

  main.post('/logistic/bindSubmit/', (call) => {
    const { tag = '', mobile, code } = call.fields
    const { name } = providerOf(tag)
    // The form must be among the company's ways of binding, otherwise the call is refused before
    // the code is looked at.
    const form = authModes(tag, name).find((mode) => mode.tag === 'auth_with_params')
    if (!form) throw refuse(`${name}不支持账号绑定`)
    checkCode(mobile, code)
    bindOldAccount(call.merchant, shopOf(call).id, tag, mobile)
    return {}
  })

  main.get('/logistic/mainShops/', (call) =>
    mainShops(call, providerOf(call.fields.channel).tag, asking.get(call.session)),
  )

  main.post('/logistic/openSubAccount/', (call) => {
    const { main_id, channel = '' } = call.fields
    const { id } = shopOf(call)
    // The main shop must be one that `mainShops` would offer, so neither an aggregated account nor
    // the shop's own can be chosen.
    const from = found(
      mainShops(call, channel, id).find((shop) => String(shop.id) === main_id),
      '该门店没有可共用的账号',
    )
    // Passes on the account of the main shop, so that both shops use the same one.
    bindProvider(call.merchant, id, channel, accountOf(call.merchant, Number(from.id), channel))
    return {}
  })

  /** A courier company with an `auth_type` can be bound in that way only. */
  const inOneWay = (path: string, ways: string[], check: (call: Call, auth_type: string) => void) =>
    main.post(path, (call) => {
      const { tag, name, auth_type = '' } = providerOf(call.fields.tag)
      // A company without an `auth_type` has the empty text here, which none of the paths lists,
      // so it is refused on each.
      if (!ways.includes(auth_type)) throw refuse(`${name}不支持该绑定方式`)
      // The check refuses by throwing. If it returns, the binding below goes ahead, whatever the
      // return value.
      check(call, auth_type)
      bindOldAccount(call.merchant, shopOf(call).id, tag, call.fields.username)
      return { tag }
    })

  // Nothing is left to check: the fitting `auth_type` is enough.
  inOneWay('/logistic/open/', ['QUICK_OPEN'], () => {})

  inOneWay(
    '/logistic/check/',
    ['INPUT_AUTH', 'INNER_CUSTOM_AUTH', 'INNER_AUTH', 'INNER_SMS'],
    ({ fields: { code, username = '', password } }, auth_type) => {
      // For this way `username` holds the phone number and `password` the SMS code, so the rules
      // for account names below don't apply.
      if (auth_type === 'INNER_SMS') return checkCode(username, password)
      // "INPUT_AUTH" does without a password, the other ways need one. A `code` that was sent
      // empty fails, while one that wasn't sent at all passes.
      const isKnown = username && (auth_type === 'INPUT_AUTH' || password) && code !== ''
      // An account name of under four characters stands for one that the courier company doesn't know.
      if (!isKnown || username.length < 4) throw refuse('账号或密码错误，请核对后重试')
    },
  )

  inOneWay('/logistic/submit/', ['INPUT_INFO'], ({ fields: { field1 = '' } }) => {
    // At least one digit is required, so a missing number is refused too.
    if (!/^\d+$/.test(field1)) throw refuse('门店编号应为数字')
  })
})
