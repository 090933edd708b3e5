import { cities, places } from './seed/places'

const provinces =
  '北京 天津 上海 重庆 河北 山西 辽宁 吉林 黑龙江 江苏 浙江 安徽 福建 江西 山东 河南 湖北 湖南 广东 海南 四川 贵州 云南 陕西 甘肃 青海 内蒙古 广西 西藏 宁夏 新疆'.split(
    ' ',
  )
const cityNames = Object.entries(cities).map(([code, city]) => ({
  code,
  name: city!.name.replace(/市$/, ''),
}))
const streets = places.flatMap(({ address }) => address.replace(/\d+号$/, '').split(/(?<=区)/))
/** Words with which an address can begin. */
const placeWords = new Set([
  ...provinces,
  ...cityNames.map(({ name }) => name),
  ...streets,
  ...places.map(({ name }) => name),
])

/** Phone numbers. Other digits, such as a house number, can stand right before all but landline numbers. */
const numbers = [
  /(?:\+?86[- ]?)?(1[3-9]\d)[- ]?(\d{4})[- ]?(\d{4})(?!\d)/,
  /(400)[- ]?(\d{3})[- ]?(\d{4})(?!\d)/,
  /(?<!\d)(0\d{2,3})[- ]?(\d{7,8})(?!\d)/,
  /(1[3-9]\d)(\d{4})(\d{4})/,
]
/** Order numbers and the like: they are longer than a house number followed by a phone number. */
const longNumbers = /[A-Z]*\d{16,}/g
const extension = /^\s*(?:转|分机号?|[-_,#])[: ]*(\d{1,6})(?![\d号室幢栋楼单座层弄])/

const labels: Record<string, RegExp> = {
  name: /(?:收货人|收件人|取货人|联系人|姓名|名字|顾客|客户)(?:姓名|名称)?\s*:?\s*/g,
  phone: /(?:联系|收货|收件)?(?:手机|电话|联系方式)(?:号码?)?\s*:?\s*/g,
  address: /(?:收货|收件|详细|取货|送货)?地址\s*:?\s*|所在地区?\s*:?\s*/g,
  rest: /(?:备注|留言|邮编|订单号)\s*:?\s*/g,
}

const addressSigns = /[省市区县镇乡村路街巷弄号幢栋座楼室苑园厦城]|单元|\d/
const isAddress = (part: string) =>
  addressSigns.test(part) || [...placeWords].some((word) => part.includes(word))
const courtesies = /送到|寄到|发到|麻烦|你好|您好|谢谢|请/
const title = '(?:先生|女士|小姐|老师|师傅|阿姨|同学)'
const nameSigns = new RegExp(`^(?:[一-龥·]{2,4}|[一-龥·]{1,6}${title}|[A-Za-z][A-Za-z .]+)$`)
const isName = (part: string) => nameSigns.test(part) && !isAddress(part) && !courtesies.test(part)

function takePhone(text: string): [phone: string, rest: string] {
  for (const number of numbers) {
    const match = number.exec(text)
    if (!match) continue
    const after = text.slice(match.index + match[0].length)
    const inner = extension.exec(after)
    const phone = match.slice(1).join('') + (inner ? `_${inner[1]}` : '')
    return [phone, `${text.slice(0, match.index)}\n${after.slice(inner?.[0].length ?? 0)}`]
  }
  return ['', text]
}

/** Splits the name from an address that is written together with it: "张三文三路1号", "文三路1号2室张三". */
function cut(part: string) {
  const starts = [...placeWords].map((word) => part.indexOf(word)).filter((at) => at >= 0)
  const start = Math.min(...starts, part.length)
  if (!isAddress(part)) return [part]
  const [before, address] = starts.length ? [part.slice(0, start), part.slice(start)] : ['', part]
  const end = /^(.*[号室楼层幢栋座\d])([一-龥]{2,4}|[A-Za-z]{2,})$/.exec(address)
  return end && isName(end[2]) ? [before, end[1], end[2]] : [before, address]
}

/** Reads name, phone and address from a text as people send it, in any order, with or without labels. */
export function readReceiver(text: string, city = '') {
  const [phone, rest] = takePhone(text.normalize('NFKC').replace(longNumbers, '\n'))
  const marked = Object.entries(labels).reduce(
    (marking, [label, sign]) => marking.replace(sign, `\n@${label} `),
    rest,
  )

  let name = ''
  const address: string[] = []
  for (const line of marked.split('\n')) {
    const [, label, content] = /^(?:@(\w+) )?(.*)$/.exec(line)!
    if (label === 'rest') continue
    for (const part of content.split(/[\s,;。、|/()]+/).flatMap((each) => (label ? [each] : cut(each)))) {
      if (!name && (label === 'name' || (label !== 'address' && isName(part)))) name = part.replace(/收$/, '')
      else if (label !== 'name' && isAddress(part)) address.push(part.replace(courtesies, ''))
    }
  }

  const found = address.join('')
  // Streets can be named after other cities, so the city's name alone isn't enough.
  const isIn = (name: string) => new RegExp(`${name}(?:市|.{2,3}[区县])`).test(found)
  const city_code = cityNames.find(({ name }) => isIn(name))?.code ?? city
  return { name, phone, address: found, city_code }
}
