import type { Config, DOMPurify } from 'dompurify'
import { wait } from '@/utils/timing'

/** The markup allowed in short texts: tips, titles, messages. */
const text: Config = {
  ALLOWED_TAGS: ['p', 'div', 'span', 'font', 'b', 'em', 'br', 'img', 'dl', 'dt', 'dd'],
  ALLOWED_ATTR: ['style', 'class', 'src', 'color', 'size'],
  ALLOW_DATA_ATTR: false,
  ALLOW_ARIA_ATTR: false,
  // http, https, and addresses relative to our own page
  ALLOWED_URI_REGEXP: /^(?:https?:|[^a-z]|[a-z+.-]+(?:[^a-z+.\-:]|$))/i,
}

const documentTags =
  'h1 h2 h3 h4 h5 h6 ul ol li a strong i u s small sub sup hr blockquote pre ' +
  'table caption colgroup col thead tbody tfoot tr th td'
const documentAttributes = 'href colspan rowspan width height align alt'

/** The markup allowed in agreements, help texts and other documents of the service. */
const document: Config = {
  ...text,
  ALLOWED_TAGS: text.ALLOWED_TAGS!.concat(documentTags.split(' ')),
  ALLOWED_ATTR: (text.ALLOWED_ATTR as string[]).concat(documentAttributes.split(' ')),
}

/** The markup allowed in texts by customers, which must not look like a part of the client. */
const customer: Config = {
  ...text,
  ALLOWED_TAGS: text.ALLOWED_TAGS!.filter((tag) => tag !== 'img'),
  ALLOWED_ATTR: ['style', 'color'],
}

const rules = { text, document, customer }

let purify: DOMPurify | undefined

export const hasMarkup = (value: string) => /[<&]/.test(value)

/** Plain text with only a few simple tags and our own highlights, like most tips: safe without cleaning. */
export const isSimpleMarkup = (value: string) =>
  /^(?:[^<&]|&(?:amp|lt|gt|quot|#39);|<\/?(?:b|em|br)>|<em class="em em-value">)*$/.test(value)

/** The text without its markup, line by line. */
export function plainText(value: string) {
  if (!hasMarkup(value)) return value
  const { body } = new DOMParser().parseFromString(value, 'text/html')
  for (const unseen of body.querySelectorAll('style, script')) unseen.remove()
  for (const line of body.querySelectorAll('br, p, div, h1, h2, h3, h4, h5, h6, li, dt, dd, tr'))
    line.after('\n')
  return body.textContent.replace(/\s*\n\s*/g, '\n').trim()
}

/** Milliseconds that a text, and the buttons beside it, wait for the cleaner to load. */
const PATIENCE = 3000

/** Loads the cleaner (DOMPurify) for `cleanMarkup`. Returns false if that fails, as on a bad connection. */
export async function loadCleaner() {
  if (purify) return true
  const loaded = import('dompurify').then(({ default: cleaner }) => (purify = cleaner))
  return !!(await Promise.race([loaded, wait(PATIENCE)]).catch(() => {}))
}

/** The text with only the allowed markup; undefined until the cleaner is loaded. */
export function cleanMarkup(value: string, kind: keyof typeof rules) {
  if (kind !== 'customer') return purify?.sanitize(value, rules[kind])
  const body = purify?.sanitize(value, { ...customer, RETURN_DOM: true })
  for (const { style } of body?.querySelectorAll<HTMLElement>('[style]') ?? []) {
    const { color, fontWeight, textDecoration } = style
    style.cssText = ''
    Object.assign(style, { color, fontWeight, textDecoration: textDecoration.match('underline')?.[0] })
  }
  return body?.innerHTML
}
