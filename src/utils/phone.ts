/** Characters between the digits of a copied number: blanks, dashes, brackets and invisible ones. */
const between = /[\s\p{Cf}\p{Pd}()]/gu

/**
 * Reads a phone number that was typed or copied in any form. Mobile numbers have eleven digits, landline
 * numbers up to twelve.
 */
export function readPhone(text: string) {
  const plain = text
    .normalize('NFKC')
    .replace(between, '')
    // After the country code, an area code has lost its leading 0: put it back.
    .replace(/^(\+|00)86(?=10|(?!400|800)[2-9])/, '0')
    .replace(/^((\+|00)86(?=\d)|86(?=[01]\d{9}))/, '')
  const [, phone, phone_ext = ''] = /^(1\d{0,10}|[02-9]\d{0,11})(?:[_,转](\d*))?$/.exec(plain) ?? []
  return phone ? { phone, phone_ext } : undefined
}

/** Splits a number from its extension. The service joins them with "_" or ",". */
export function splitPhone(text: string | number = '') {
  const [phone = '', phone_ext = ''] = String(text ?? '').split(/[_,]/)
  return { phone, phone_ext }
}

/** Joins a number and its extension in the form that the service expects. */
export const joinPhone = ({ phone, phone_ext }: ReturnType<typeof splitPhone>) =>
  phone_ext === '' ? phone : `${phone}_${phone_ext}`

/**
 * A phone number and its extension, as people read it. Virtual numbers, which platforms give in place of the customer's
 * own, have an extension.
 */
export const phoneText = (phone: string | number = '') => String(phone).replace(/[_,]/, ' 转 ')
