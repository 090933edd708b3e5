import type { Registration } from '@/components/logistic/register/registration'
import type { RegisterGroup, TemplateField } from '@/types/logistic'

const input = (field: string, label: string): TemplateField => ({ type: 'input', field, label })
const select = (field: string, label: string): TemplateField => ({ type: 'select', field, label })

const shop = [
  input('shop_name', '门店名称'),
  select('category_name', '经营类型'),
  select('address', '门店地址'),
  input('address_detail', '详细地址'),
]
const contact = [input('contact_name', '联系人'), input('contact_phone', '联系电话')]

/** What a provider asks of who opens an account with it from the phone. */
const templates: Record<string, TemplateField[] | RegisterGroup[]> = {
  dada: [...shop, ...contact],
  shunfeng: [
    { label: '门店信息', form_tpl: shop },
    { label: '联系人', form_tpl: contact },
    { label: '营业执照', form_tpl: { type: 'upload', field: 'attachments', label: '营业执照' } },
  ],
}

/** Nothing for providers that can't be asked for an account. */
export const registerTemplate = (tag: string) => templates[tag]

/** Phone numbers under which providers know somebody already. */
export const clients = ['13900005151']

interface Attempt {
  /** What was filled in. */
  record: Registration
  status: string
  reason: string
}

/** Accounts that a merchant has asked for, and how providers deal with them. */
export const seedRegistrations = () => ({
  /** Until a provider decides. */
  seconds: 4,
  /** Why it will say no; empty: it agrees. */
  refusal: '',
  /** By shop and provider. */
  tries: new Map<string, Attempt>(),
})
