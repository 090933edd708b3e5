/** What is copied along with the digits: blanks, dashes, brackets, and signs that nobody sees. */
const between = /[\s\p{Cf}\p{Pd}()]/gu

/** The number that somebody has typed or copied, in whatever form. Mobiles have eleven digits, landlines up to twelve. */
export function readPhone(text: string) {
  const plain = text
    .normalize('NFKC')
    .replace(between, '')
    // Behind the country's code an area's code stands without its 0.
    .replace(/^(\+|00)86(?=10|(?!400|800)[2-9])/, '0')
    .replace(/^((\+|00)86(?=\d)|86(?=[01]\d{9}))/, '')
  const [, phone, phone_ext = ''] = /^(1\d{0,10}|[02-9]\d{0,11})(?:[_,转](\d*))?$/.exec(plain) ?? []
  return phone ? { phone, phone_ext } : undefined
}

/** A number with an extension comes as one text, with "_" or "," between them. */
export function splitPhone(text: string | number = '') {
  const [phone = '', phone_ext = ''] = String(text ?? '').split(/[_,]/)
  return { phone, phone_ext }
}

/** As the service takes both. */
export const joinPhone = ({ phone, phone_ext }: ReturnType<typeof splitPhone>) =>
  phone_ext === '' ? phone : `${phone}_${phone_ext}`

/** A virtual number with its extension, as people read it. */
export const phoneText = (phone: string | number = '') => String(phone).replace(/[_,]/, ' 转 ')
