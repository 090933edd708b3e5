import type { Config, DOMPurify } from 'dompurify'
import { wait } from '@/utils/timing'

/** What short texts may be built of: tips, titles, messages. */
const text: Config = {
  ALLOWED_TAGS: ['p', 'div', 'span', 'font', 'b', 'em', 'br', 'img', 'dl', 'dt', 'dd'],
  ALLOWED_ATTR: ['style', 'class', 'src', 'color', 'size'],
  ALLOW_DATA_ATTR: false,
  ALLOW_ARIA_ATTR: false,
  // http and https, or a place on our own page
  ALLOWED_URI_REGEXP: /^(?:https?:|[^a-z]|[a-z+.-]+(?:[^a-z+.\-:]|$))/i,
}

const documentTags =
  'h1 h2 h3 h4 h5 h6 ul ol li a strong i u s small sub sup hr blockquote pre ' +
  'table caption colgroup col thead tbody tfoot tr th td'
const documentAttributes = 'href colspan rowspan width height align alt'

/** Agreements, help texts and other documents of the service. */
const document: Config = {
  ...text,
  ALLOWED_TAGS: text.ALLOWED_TAGS!.concat(documentTags.split(' ')),
  ALLOWED_ATTR: (text.ALLOWED_ATTR as string[]).concat(documentAttributes.split(' ')),
}

/** Words of a customer, which must not pass for a part of the client. */
const customer: Config = {
  ...text,
  ALLOWED_TAGS: text.ALLOWED_TAGS!.filter((tag) => tag !== 'img'),
  ALLOWED_ATTR: ['style', 'color'],
}

const rules = { text, document, customer }

let purify: DOMPurify | undefined

export const hasMarkup = (value: string) => /[<&]/.test(value)

/** Plain text with a few bare elements and our own highlights, as most tips are: safe as it stands. */
export const isSimpleMarkup = (value: string) =>
  /^(?:[^<&]|&(?:amp|lt|gt|quot|#39);|<\/?(?:b|em|br)>|<em class="em em-value">)*$/.test(value)

/** What a text with markup says, line by line. */
export function plainText(value: string) {
  if (!hasMarkup(value)) return value
  const { body } = new DOMParser().parseFromString(value, 'text/html')
  for (const unseen of body.querySelectorAll('style, script')) unseen.remove()
  for (const line of body.querySelectorAll('br, p, div, h1, h2, h3, h4, h5, h6, li, dt, dd, tr'))
    line.after('\n')
  return body.textContent.replace(/\s*\n\s*/g, '\n').trim()
}

/** So long, in milliseconds, a text waits for the cleaner, and the buttons beside it with the text. */
const PATIENCE = 3000

/** Loads the cleaner, which then works at once, and tells whether it can be had: a bad line may lose it. */
export async function loadCleaner() {
  if (purify) return true
  const loaded = import('dompurify').then(({ default: cleaner }) => (purify = cleaner))
  return !!(await Promise.race([loaded, wait(PATIENCE)]).catch(() => {}))
}

/** The text with only what may be shown of it; undefined until the cleaner is there. */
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
