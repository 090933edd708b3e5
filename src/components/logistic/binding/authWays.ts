import type { LogisticDetail } from '@/types/logistic'

/** Names of the request fields that the user can fill in. */
type Entry = 'code' | 'username' | 'password' | 'field1'

interface Field {
  entry: Entry
  placeholder: string
  /** Shown above the input. */
  label?: string
  maxLength: number
  icon?: string
  isSecret?: boolean
  /** A code that is sent to the phone number in the previous field. */
  isSent?: boolean
  /** Name of the field in the message for an empty field. Without a name, the field may stay empty. */
  missing?: string
}

/** What a courier company calls the fields that it asks for. */
interface Texts extends Partial<Record<Entry, string>> {
  tip: string
}

const texts: Record<string, Texts> = {
  caosong: { tip: '输入曹操送手机号和安全码进行绑定', username: '手机号', password: '安全码' },
  keloop: { tip: '输入快跑者手机号和TOKEN进行绑定', username: '手机号', password: 'TOKEN' },
  laila: {
    tip: '输入来啦跑腿急商户编号、手机号、密码进行绑定',
    code: '商户编号',
    username: '手机号',
    password: '密码',
  },
  kuaipao: {
    tip: '输入快跑者急送开发者账号、KEY、SECRET进行绑定',
    code: '开发者账号',
    username: 'KEY',
    password: 'SECRET',
  },
  wukong: { tip: '输入悟空快跑手机号进行绑定', username: '手机号' },
  jiujiu: { tip: '输入九久手机号进行绑定', username: '手机号' },
  feitui: { tip: '输入快飞腿手机号进行绑定', username: '手机号' },
  guoxiaodi: { tip: '输入裹小递商户编号进行绑定', username: '商户编号' },
  gxdpro: { tip: '输入裹小递PRO商户编号进行绑定', username: '商户编号' },
  kuaidao: { tip: '输入快到门店编号进行绑定', username: '门店编号' },
  xiangzi: { tip: '输入祥子门店编号进行绑定', username: '门店编号' },
  feitu: { tip: '输入飞兔跑腿商户授权码进行绑定', username: '商户授权码' },
}

/**
 * What the main button does. "service" contacts the support staff, "page" opens the courier company's page,
 * and the other actions send a request.
 */
export type Action = 'service' | 'page' | 'open' | 'check' | 'submit'
export type Sending = Exclude<Action, 'service' | 'page'>

/** What the sheet `LogisticAuth` shows for a courier company that can be bound in one way only. */
export interface AuthWay {
  /** Text below the icons of the courier company and this client, if nothing has to be typed. */
  intro?: string[]
  /** Shows the agreement that applies once the courier company is opened. */
  hasAgreement?: boolean
  /** Shown above the fields. */
  tip?: string
  notice?: string
  fields?: Field[]
  action: Action
  button: string
  /** The merchant can phone the courier company's own staff. */
  hasManager?: boolean
  /** The courier company can also be bound on its own page. */
  hasPage?: boolean
}

const PERSON = 'my-o'
const PHONE = 'phone'

/** Undefined if the client doesn't know the way (`auth_type`): then the sheet has only its title. */
export function authWay(detail: LogisticDetail): AuthWay | undefined {
  const { auth_type, tag = '', name = '', url, tips, auth_tips = '' } = detail
  const own: Partial<Texts> = Object.hasOwn(texts, tag) ? texts[tag]! : {}
  const hasManager = Boolean(detail.bd_info?.phone)

  const field = (entry: Entry, word: string, more: Partial<Field> = {}): Field => ({
    entry,
    placeholder: own[entry] ?? word,
    maxLength: 32,
    icon: PERSON,
    ...more,
  })
  const account = (word: string, more?: Partial<Field>) =>
    field('username', word, { missing: '账号', ...more })
  const secret = (word: string, more?: Partial<Field>) =>
    field('password', word, { maxLength: 18, icon: 'suoding', isSecret: true, missing: '密码', ...more })
  const check = { action: 'check', button: '绑定配送' } as const

  switch (auth_type) {
    case 'INNER_SERVICE':
      return {
        intro: [
          tag === 'rider'
            ? '面向拥有自己骑手的商家，解决骑手派单、监控、结算以及订单状态同步'
            : '当前配送不支持自主绑定，请联系沃岚客服开通',
        ],
        action: 'service',
        button: '联系客服开通',
      }
    case 'QUICK_OPEN': {
      const oneTap = '该配送支持一键开通，点击开通服务即可'
      const oneself = '适用于老板或员工自己配送的订单，可以同步配送和完成状态到平台'
      return {
        intro: tag === 'vmzb' ? [auth_tips] : tag === 'oneself' ? [oneself, oneTap] : [oneTap],
        hasAgreement: tag === 'vmzb',
        action: 'open',
        button: '开通配送',
      }
    }
    case 'THIRD_AUTH':
      return {
        intro: ['点击开始授权，跳转到平台页面进行绑定'],
        action: 'page',
        button: '开始授权',
        hasManager,
      }
    case 'INPUT_AUTH': {
      const placeholder = own.username ?? '账号'
      const tip = own.tip ?? `输入${name}账号进行绑定`
      return { ...check, tip, fields: [account('账号', { missing: placeholder })] }
    }
    case 'INNER_CUSTOM_AUTH': {
      const isKuaipao = tag === 'kuaipao'
      return {
        ...check,
        tip: own.tip ?? `输入${name}账号密码进行绑定`,
        fields: [
          field('code', '商户编号', {
            maxLength: 18,
            icon: isKuaipao ? PHONE : PERSON,
            missing: '商户编号',
          }),
          account('手机号', { icon: isKuaipao ? PERSON : PHONE }),
          secret('密码'),
        ],
      }
    }
    case 'INNER_AUTH':
      return {
        ...check,
        tip: own.tip ?? `输入${name}账号密码进行绑定`,
        fields: [account('账号'), secret('密码')],
      }
    case 'INNER_SMS':
      return {
        ...check,
        tip: `输入${name}的手机号及短信验证码`,
        fields: [account('手机号', { maxLength: 20, icon: PHONE }), secret('验证码', { isSent: true })],
      }
    case 'INPUT_INFO': {
      const missing = tag === 'shunfeng' ? '店铺ID' : undefined
      return {
        notice: tips,
        fields: [field('field1', '店铺ID', { icon: undefined, label: '店铺ID', maxLength: 20, missing })],
        action: 'submit',
        button: '绑定配送',
        hasManager: hasManager && !url,
        hasPage: Boolean(url),
      }
    }
  }
}
