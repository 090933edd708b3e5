import { guanjiaKey } from '@/config/settings'

/** How a brand calls the two texts that name a printer, and what stands in their empty inputs. */
export interface BrandNumbers {
  code?: string
  codeHint?: string
  keyHint?: string
  /** Its printers have none. */
  noKey?: boolean
  /** The key of all its printers. */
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
