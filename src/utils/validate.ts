import { $toast } from './toast'

export interface FormField {
  /** The name of a rule in `rules`. Unknown names have no rule. */
  key?: string
  value?: unknown
  /** The field's name, with which messages begin. */
  title?: string
  _maxlength?: number
  _minlength?: number
  /** True: the text is not converted to lower case before it is checked. */
  text_transform?: boolean
  /** True: blanks are not removed before the text is checked. */
  space?: boolean
}

interface Rule {
  fits: (text: string) => boolean
  message: (title: string) => string
}

const rule = (pattern: RegExp, message: Rule['message'] = (title) => `${title}格式不正确`): Rule => ({
  fits: (text) => pattern.test(text),
  message,
})

const phone = rule(/^[-+0-9]{1,20}$/)
const email = rule(/^[A-Za-z\d]+([-_.][A-Za-z\d]+)*@[A-z0-9]+(\.[A-z]{2,5}){1,2}$/)
const idCard = rule(/^\d{6}(18|19|20)?\d{2}(0[1-9]|1[0-2])(0[1-9]|[12]\d|3[01])\d{3}[\dX]$/i)

/** A map instead of a record, because keys come from the service: a key "constructor" must find nothing. */
const rules = new Map(
  Object.entries<Rule>({
    company_tel: phone,
    receiver_phone: phone,
    phone,
    tel: phone,
    amount: { fits: (text) => Number(text) !== 0, message: (title) => `${title}不能为0` },
    password: rule(
      /^[A-Za-z\d~!@#$%^&*()_+\-={}:;'<>?,./`"]{6,20}$/,
      () => '密码格式不正确(6-20的字母或数字或符号)',
    ),
    email,
    e_mail: email,
    mail: email,
    'id-card': idCard,
    idCard,
    id_card: idCard,
    company_tax_no: rule(/^([A-Z\d]{15}|[A-Z\d]{17,18}|[A-Z\d]{20})$/i, (title) => `${title}格式不正确!`),
    bank_no: rule(/^\d+$/),
  }),
)

function findFault({
  key = '',
  value,
  title = '',
  _maxlength,
  _minlength,
  text_transform,
  space,
}: FormField) {
  let text = String(value || '')
  if (!text) return `${title}不能为空`
  if (!text_transform) text = text.toLowerCase()
  if (!space) text = text.replace(/\s/g, '')
  const format = rules.get(key)
  if (format && !format.fits(text)) return format.message(title)
  if (_maxlength && text.length > _maxlength) {
    return `${title}长度超过最大限度,最大长度${_maxlength}个字符`
  }
  if (_minlength && text.length < _minlength) return `${title}长度不得小于${_minlength}个字符`
}

/** Checks a form field before it is sent. Shows what is wrong as a toast, and answers that text. */
export function validateForm(field: FormField) {
  const fault = findFault(field)
  if (fault) $toast(fault)
  return fault
}
