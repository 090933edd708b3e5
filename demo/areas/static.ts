import { goodsPicture, picture } from '../picture'
import { area } from '../service'

/** The text that a browser would run to get the service's icons; the client reads the symbols out of it. */
const iconScript = `document.body.insertAdjacentHTML('afterbegin', '<svg hidden>\
<symbol id="icon-service-leaf" viewBox="0 0 24 24"><path d="M5 19C5 9 11 4 20 4c0 9-5 15-15 15zm0 0l7-8" \
fill="none" stroke="currentColor" stroke-width="1.6"/></symbol></svg>')`

export default area(({ static: files }) => {
  files.file('/icons.js', ({ context }) =>
    context.body(iconScript, 200, { 'content-type': 'text/javascript' }),
  )
  files.file('/goods/:name', ({ context }) => goodsPicture(context.req.param('name')!.replace('.svg', '')))
  files.file('/logo/:name', ({ context }) => picture({ text: context.req.param('name')! }))
  files.file('/saas/image/:name', () => picture({ text: '沃' }))
})
