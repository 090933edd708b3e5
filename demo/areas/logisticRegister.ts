/*
 * Registers a shop with a courier company from the client, and tells how far the registration has
 * come. A submitted form either binds the company at once or, for the company in `AUDITING`,
 * becomes an attempt that a timer decides later. Attempts are kept per merchant in `tries`, under
 * shop id and company tag: the form call reads them to fill in the fields again, and the status
 * call to show the outcome. Whether a shop is bound is asked of `accountOf`, not of the attempts.
 */
import type { LogisticEntry } from '@/types/logistic'
import type { RegisterInfo, Registration } from '@/components/logistic/register/registration'
import { agreements } from '../agreements'
import { bindProvider, providerOf } from '../logisticBinding'
import { found, refuse } from '../reply'
import { needProviders } from '../rights'
import { businesses } from '../seed/channels'
import { clients, registerTemplate, seedRegistrations } from '../seed/logisticRegister'
import { area, type Call } from '../service'
import { shopWith } from '../shops'
import { accountOf } from '../wallets'

/**
 * Goes with the refusal of a phone number that already has an account, so that this case differs
 * from the refusals that carry only a text.
 */
const HAS_ACCOUNT = 5151
/** This courier company checks every new account before a shop can use it. */
const AUDITING = 'shunfeng'

const shopOf = ({ merchant, fields }: Call) => shopWith(merchant, fields.shop_id)

/** Accounts with courier companies that staff open in the client. */
export default area(({ main }) => {
  main.post('/logistic/getRegisterInfo/', (call): RegisterInfo => {
    const { merchant, account, fields, origin } = call
    needProviders(account)
    const { tag } = providerOf(fields.tag)
    const shop = shopOf(call)
    // Undefined if there was no attempt for this shop and company; spreading its record into
    // `data` then adds nothing.
    const former = merchant.part(seedRegistrations).tries.get(`${shop.id}/${tag}`)
    const { category = '' } = merchant.info
    const { address, address_detail, longitude, latitude, gcj02_longitude, gcj02_latitude } = shop
    // The order matters: what was typed in the former attempt replaces the shop's own details, but
    // `shop_id` and `categorys` come last, so an old record can't replace them.
    const data: Registration = {
      shop_name: shop.title,
      contact_name: account.real_name,
      contact_phone: shop.mobile,
      category,
      category_name: businesses[category] ?? '',
      attachments: [],
      address,
      address_detail,
      longitude: String(longitude),
      latitude: String(latitude),
      gcj02_longitude: String(gcj02_longitude),
      gcj02_latitude: String(gcj02_latitude),
      ...former?.record,
      shop_id: shop.id,
      categorys: businesses,
    }
    return {
      fail_reason: former?.reason,
      need_audit: Number(tag === AUDITING),
      data,
      agreements: [
        { title: `《${agreements.account!.title}》`, url: `${origin}/demo/site/agreement/account` },
      ],
    }
  })

  main.post('/logistic/registerSubmit/', (call) => {
    const { merchant, account, fields } = call
    needProviders(account)
    const { tag, name } = providerOf(fields.tag)
    const shop = shopOf(call)
    const registrations = merchant.part(seedRegistrations)
    if (!registerTemplate(tag)) throw refuse(`${name}不支持在线注册`)
    if (fields.is_agree !== 'true') throw refuse('请先同意协议')
    if (accountOf(merchant, shop.id, tag)) throw refuse('该门店已绑定，请勿重复注册')
    // Eleven digits: a 1, then 3 to 9, then nine more, so a number that begins with 12 is refused.
    // A missing phone fails here as well, which is why the lines below can rely on it.
    if (!/^1[3-9]\d{9}$/.test(fields.contact_phone ?? '')) throw refuse('联系电话格式不正确')
    if (clients.includes(fields.contact_phone!)) {
      throw refuse(`该手机号已注册${name}，请返回选择授权绑定`, HAS_ACCOUNT)
    }
    // This way leaves no attempt in `tries`; the binding itself is the result.
    if (tag !== AUDITING) {
      bindProvider(merchant, shop.id, tag, { login: fields.contact_phone })
      return {}
    }
    // The consent isn't kept, so the form doesn't come back with it given. `attachments` arrives
    // as JSON text and is parsed before anything is stored; text that can't be parsed throws and
    // leaves no attempt.
    const { is_agree: _is_agree, categorys: _categorys, attachments, ...record } = fields
    const attempt = {
      record: { ...record, attachments: JSON.parse(attachments || '[]') as Registration['attachments'] },
      status: 'pending',
      reason: '',
    }
    // Replaces the former attempt for the same shop and company. The timer changes this same
    // object, which is how the status call gets to see the result.
    registrations.tries.set(`${shop.id}/${tag}`, attempt)
    // The refusal is read when the timer fires, not now, so a change made during the wait still
    // counts. The wait is set in seconds: 3 becomes 3000 ms.
    const timer = setTimeout(() => {
      attempt.reason = registrations.refusal
      attempt.status = attempt.reason ? 'fail' : 'success'
      // Meanwhile the shop may have been deleted, or bound to an account in another way.
      const isFree = merchant.shops.includes(shop) && !accountOf(merchant, shop.id, tag)
      if (!attempt.reason && isFree) bindProvider(merchant, shop.id, tag, { login: fields.contact_phone })
    }, registrations.seconds * 1000)
    // This timer doesn't keep the process running when the service ends.
    ;(timer as { unref?: () => void }).unref?.()
    return {}
  })

  main.post('/logistic/checkAccountStatus/', (call) => {
    const { name, tag } = providerOf(call.fields.tag)
    const { status, reason } = found(
      call.merchant.part(seedRegistrations).tries.get(`${shopOf(call).id}/${tag}`),
      '没有找到注册记录',
    )
    const texts: Record<string, { title: string; tips: string }> = {
      pending: {
        title: '资料审核中',
        tips: `${name}还在审核您的资料，审核通过后会自动绑定，请稍后在配送管理查看`,
      },
      success: { title: '审核通过', tips: '' },
      fail: { title: '审核未通过', tips: reason },
    }
    // `status` is the key into `texts`, so a new status needs its own entry there; without one the
    // answer has no title and no tips.
    return { status, ...texts[status] }
  })

  main.post('/logistic/checkLogisticAccount/', (call): Pick<LogisticEntry, 'tag' | 'is_open'> => {
    const { tag } = providerOf(call.fields.tag)
    // `!!` is needed because `Number` of an account object would be NaN instead of 1.
    return { tag, is_open: Number(!!accountOf(call.merchant, shopOf(call).id, tag)) }
  })
})
