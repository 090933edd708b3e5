/**
 * Maps each platform or courier key to the character and colour of its logo. Keys stand here
 * without "-o", which providerIcon strips before it looks a name up. That function falls back to
 * "default-o", so the entry "default" must stay. The loop at the end completes the table while the
 * module loads, so importers see the small companies too.
 */
const yellow = '#f6b100'
const orange = '#ff8a00'
const red = '#ef5b50'
const green = '#19b37d'
const cyan = '#2daed6'
const sky = '#00a0e9'
const blue = '#1f8fff'
const violet = '#7c74e8'
const dark = '#333333'
const grey = '#8a95a1'

/** Sales platforms and courier companies: the character on the logo, and the logo's colour. */
export const logos: Record<string, [letter: string, colour: string]> = {
  // Sales platforms
  velmora: ['维', yellow],
  swiftbuy: ['捷', yellow],
  ridavovov: ['品', yellow],
  velmoratg: ['团', yellow],
  tuangou: ['团', yellow],
  eleme: ['饿', blue],
  ebai: ['零', blue],
  tiktok: ['抖', dark],
  doudian: ['时', dark],
  tiktoktg: ['家', dark],
  douyin: ['团', dark],
  daojia: ['京', red],
  youzan: ['赞', red],
  youzan2: ['赞', red],
  weimob: ['盟', blue],
  weidian: ['微', red],
  fernlo: ['芬', orange],
  applet: ['程', green],
  taobao: ['淘', orange],
  shengri: ['生', violet],
  enjoy: ['E', dark],
  site: ['网', cyan],

  // The merchant's own deliveries, and orders without a delivery
  rider: ['自', cyan],
  oneself: ['商', cyan],
  dispatch: ['派', cyan],
  picker: ['提', green],
  other: ['其', grey],

  // Courier companies
  shunfeng: ['顺', dark],
  shunfengc: ['顺', dark],
  shunfengu: ['顺', dark],
  shunfengka: ['顺', dark],
  shunfengsp: ['顺', dark],
  dada: ['达', sky],
  dadac: ['达', sky],
  dadaz: ['达', sky],
  uupt: ['U', green],
  bingex: ['闪', orange],
  shansong: ['闪', orange],
  vmzb: ['跑', yellow],
  vmbs: ['帮', yellow],
  vmps: ['维', yellow],
  vmpt: ['维', yellow],
  fengniao: ['蜂', blue],
  fengka: ['蜂', blue],
  fengnew: ['蜂', blue],
  elezb: ['众', blue],
  ebaizb: ['众', blue],
  caocao: ['曹', green],
  caosong: ['曹', green],
  saicaocao: ['赛', green],
  guoxiaodi: ['裹', orange],
  gxdpro: ['裹', orange],
  wukong: ['悟', yellow],
  laila: ['来', red],
  keloop: ['快', green],
  kuaipao: ['快', green],
  kuaidao: ['快', sky],
  kuaima: ['快', red],
  feitu: ['飞', violet],
  feitujs: ['飞', violet],
  feitui: ['飞', blue],
  jiujiu: ['九', red],
  xiangzi: ['祥', orange],
  yunda: ['韵', yellow],
  jdps: ['京', red],
  huolala: ['货', orange],
  gdps: ['高', blue],
  ddks: ['滴', orange],
  juhe: ['聚', cyan],
  pps: ['品', violet],
  default: ['送', grey],
}

/** Smaller courier companies: the logo shows their first letter. */
const small =
  'haoji ipaotui linqu bangla fuwu sanliuwu shilu fuwujia lanzhu paopao feike naduda anxun xiaoge pinbida ' +
  'songdongxi pengjiu ankefo kaopu huicong daibang bianli zhidong daxia dianwo xiaobang zhitong zbs epai ' +
  'hongsu songdao lifeplus hulanbang fengqi'
// Turns "haoji" into ['H', grey]. A key that is also in the table above would lose its own logo
// here, so a company that gets one must leave the list. Names need exactly one space between them,
// also where two pieces of the text join: a missing space merges two keys, and a double one gives
// an empty key, on which toUpperCase fails and stops the module from loading.
for (const key of small.split(' ')) logos[key] = [key[0].toUpperCase(), grey]
