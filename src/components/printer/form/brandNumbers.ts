import { guanjiaKey } from '@/config/settings'

/** What a brand calls the number and the key of a printer, and the hints in the empty inputs. */
export interface BrandNumbers {
  code?: string
  codeHint?: string
  keyHint?: string
  /** The brand's printers have no key. */
  noKey?: boolean
  /** The one key that all printers of the brand have. */
  fixedKey?: string
}

const keyHint = '请输入密钥'
const terminal = { codeHint: '请输入打印机终端编号', keyHint }
const numbered = { code: '打印机编号', codeHint: '请输入打印机编号' }
const serial = { code: '序列号', codeHint: '请输入打印机序列号', noKey: true }
const guanjia = { fixedKey: guanjiaKey }

export const ticketNumbers: Record<string, BrandNumbers> = {
  feie: terminal,
  yilian: terminal,
  deli: terminal,
  zhongwu: terminal,
  yousheng: terminal,
  shangpeng: terminal,
  xinguodu: terminal,
  dongma: { ...terminal, code: '打印机编号' },
  three: { ...numbered, keyHint },
  daqu: { ...numbered, code: '编号', keyHint },
  xpyun: { ...numbered, noKey: true },
  shuita: { ...numbered, noKey: true },
  kuaimai: { ...numbered, noKey: true },
  meida: { code: '名称/编号', codeHint: '请输入打印机名称/编号', noKey: true },
  chongdan: serial,
  hanyin: serial,
  kuangyin: serial,
  velmorayun: serial,
  guanjia,
}

export const labelNumbers: Record<string, BrandNumbers> = {
  feie: terminal,
  xpyun: { ...numbered, noKey: true },
  meida: { noKey: true },
  shuita: { noKey: true },
  kuaimai: { noKey: true },
  guanjia,
}
