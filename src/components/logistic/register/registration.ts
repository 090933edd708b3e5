import type { Fields } from '@/api/HttpRequest'
import type { AuthMode, RegisterGroup, TemplateField } from '@/types/logistic'
import { writeJson } from '@/utils/data'

export interface Agreement {
  title: string
  url?: string
}

/** What the service knows of a shop that wants an account with a courier company. */
export interface RegisterInfo {
  /** Why the last registration was refused, as text with HTML markup. */
  fail_reason?: string
  /** Above 0: the courier company checks the registration before it opens the account. */
  need_audit?: number | string | boolean
  data?: Registration
  agreements?: Agreement[]
}

/** The data of the registration. The form writes into this record. */
export interface Registration {
  shop_id?: number | string
  is_agree?: boolean
  category?: string | number
  category_name?: string
  /** The lines of business from which the merchant chooses, by their value. */
  categorys?: Record<string, string>
  /** The picture of the business licence. */
  attachments?: Licence[] | Licence | string
  [field: string]: unknown
}
interface Licence {
  business_license?: string
}

export type Template = NonNullable<AuthMode['auth_tpl']>

/** A part of the form. If the service sends fields without groups, they are one section without a heading. */
interface Section {
  label?: string
  fields: TemplateField[]
}

const isShown = ({ hidden }: { hidden?: unknown }) => !(Number(hidden) > 0)
const isEmpty = (value: unknown) => !value || (value as { length?: number }).length === 0
const isField = (entry: TemplateField | RegisterGroup): entry is TemplateField =>
  'field' in entry && !!entry.field && !!entry.type && isEmpty((entry as RegisterGroup).form_tpl)

export function sectionsOf(template: Template): Section[] {
  const entries = (template as (TemplateField | RegisterGroup)[]).filter(isShown)
  const fields = entries.filter(isField)
  const groups = entries.filter((entry): entry is RegisterGroup => !isField(entry))
  return [
    ...(fields.length ? [{ fields }] : []),
    ...groups.map(({ label, form_tpl }) => ({
      label,
      // A group with a single field has its own control in the form: the picture of the business licence.
      fields: Array.isArray(form_tpl) ? form_tpl.filter(isShown) : [],
    })),
  ]
}

/** The fields that have to be filled in. */
const wantedFields = (template: Template) =>
  (template as (TemplateField | RegisterGroup)[])
    .filter(isShown)
    .flatMap((entry) => (isField(entry) ? entry : (entry.form_tpl ?? [])))
    .filter(isShown)

const requests: Record<string, string> = { upload: '请上传', select: '请选择' }

/** Why the registration can't be sent yet. */
export function findFault(record: Registration, template: Template) {
  if (!record.is_agree) return '请勾选已阅读并同意协议'
  const missing = wantedFields(template).find(({ field }) => isEmpty(record[field]))
  return missing && (requests[missing.type ?? ''] ?? '请填写') + missing.label
}

const fieldOf = (value: unknown) => (typeof value === 'object' ? writeJson(value) : value)

/** The registration as request fields: records become JSON text, missing values an empty text. */
export const submitFields = (record: Registration) =>
  Object.fromEntries(Object.entries(record).map(([name, value]) => [name, fieldOf(value ?? '')])) as Fields

/** The address of the licence's picture. */
export function licenceOf({ attachments }: Registration) {
  const licence = Array.isArray(attachments) ? attachments[0] : attachments
  return (typeof licence === 'object' && licence?.business_license) || ''
}
