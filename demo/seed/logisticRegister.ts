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

/** The form in which a merchant opens an account with a courier company. */
const templates: Record<string, TemplateField[] | RegisterGroup[]> = {
  dada: [...shop, ...contact],
  shunfeng: [
    { label: '门店信息', form_tpl: shop },
    { label: '联系人', form_tpl: contact },
    { label: '营业执照', form_tpl: { type: 'upload', field: 'attachments', label: '营业执照' } },
  ],
}

/** Undefined for courier companies with which the client can't open an account. */
export const registerTemplate = (tag: string) => templates[tag]

/** Phone numbers that already have accounts with courier companies. */
export const clients = ['13900005151']

interface Attempt {
  /** What was filled in. */
  record: Registration
  status: string
  reason: string
}

/** The accounts that a merchant has applied for, and how courier companies decide on them. */
export const seedRegistrations = () => ({
  /** How long a courier company takes to decide. */
  seconds: 4,
  /** The reason for which it will refuse; empty: it accepts. */
  refusal: '',
  /** By shop id and courier company. */
  tries: new Map<string, Attempt>(),
})
