/*
 * Answers requests for static files with content made on the spot: the icon script from a string,
 * and pictures drawn from the requested name. The handlers use the path alone, so they need no
 * merchant and no state.
 */
import { goodsPicture, picture } from '../picture'
import { area } from '../service'

/** The script with the service's icons. A browser would run it; the client only reads the symbols. */
const iconScript = `document.body.insertAdjacentHTML('afterbegin', '<svg hidden>\
<symbol id="icon-service-leaf" viewBox="0 0 24 24"><path d="M5 19C5 9 11 4 20 4c0 9-5 15-15 15zm0 0l7-8" \
fill="none" stroke="currentColor" stroke-width="1.6"/></symbol>\
<symbol id="icon-pay-weixin" viewBox="0 0 24 24"><path d="M12 3c5.5 0 10 3.6 10 8s-4.5 8-10 8l-4 2.5v-3.2\
C4.4 17 2 14.2 2 11c0-4.4 4.5-8 10-8z" fill="currentColor"/></symbol>\
<symbol id="icon-pay-alipay" viewBox="0 0 24 24"><rect x="2" y="2" width="20" height="20" rx="5" fill="currentColor"/>\
<path d="M7 8h10M12 5v10M8 17c3-1 6-4 7-8" fill="none" stroke="white" stroke-width="1.6"/></symbol>\
<symbol id="icon-pay-card" viewBox="0 0 24 24"><rect x="2" y="5" width="20" height="14" rx="3" fill="currentColor"/>\
<path d="M2 10h20" fill="none" stroke="white" stroke-width="2"/></symbol></svg>')`

/** The courier companies whose logos the client shows where it explains aggregated delivery (聚合送). */
const partners: Record<string, string> = {
  vmps: '维墨',
  fengka: '蜂鸟',
  dada: '达达',
  shunfeng: '顺丰',
  bingex: '闪送',
  uupt: 'UU',
  ipaotui: '跑腿',
  fuwu: '蜂屋',
  gxd: '裹小递',
  caosong: '曹操',
}

export default area(({ static: files }) => {
  files.file('/icons.js', ({ context }) =>
    context.body(iconScript, 200, { 'content-type': 'text/javascript' }),
  )
  // The extension is cut off so that "leaf.svg" asks goodsPicture for "leaf".
  files.file('/goods/:name', ({ context }) => goodsPicture(context.req.param('name')!.replace('.svg', '')))
  files.file('/logo/:name', ({ context }) => picture({ text: context.req.param('name')! }))
  files.file('/saas/image/:name', () => picture({ text: '沃' }))
  files.file('/saas/image/juhe/:name', ({ context }) => {
    // The key is the part before the first dot: "dada.png" gives "dada" and the text 达达. A name
    // that partners doesn't list still gets a picture, with the text 沃.
    const [tag = ''] = context.req.param('name')!.split('.')
    // This has to come before the lookup, because the wide banner has no entry in partners and
    // would be drawn as a 沃 logo.
    if (tag === 'bg-m') return picture({ text: '沃岚聚合送', width: 750, height: 350 })
    return picture({ text: partners[tag] ?? '沃' })
  })
})
