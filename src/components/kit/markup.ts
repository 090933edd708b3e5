import type { Config, DOMPurify } from 'dompurify'

/** What short texts may be built of: tips, titles, messages. */
const text: Config = {
  ALLOWED_TAGS: ['p', 'div', 'span', 'font', 'b', 'em', 'br', 'img', 'dl', 'dt', 'dd'],
  ALLOWED_ATTR: ['style', 'class', 'src', 'color', 'size'],
  ALLOW_DATA_ATTR: false,
  ALLOW_ARIA_ATTR: false,
  // http and https, or an address on our own page
  ALLOWED_URI_REGEXP: /^(?:https?:|[^a-z]|[a-z+.-]+(?:[^a-z+.\-:]|$))/i,
}

/** Agreements, help texts and other documents of the service. */
const document: Config = {
  ...text,
  ALLOWED_TAGS: [
    ...text.ALLOWED_TAGS!,
    ...[
      'h1',
      'h2',
      'h3',
      'h4',
      'h5',
      'h6',
      'ul',
      'ol',
      'li',
      'a',
      'strong',
      'i',
      'u',
      's',
      'small',
      'sub',
      'sup',
    ],
    ...[
      'table',
      'caption',
      'colgroup',
      'col',
      'thead',
      'tbody',
      'tfoot',
      'tr',
      'th',
      'td',
      'hr',
      'blockquote',
      'pre',
    ],
  ],
  ALLOWED_ATTR: [...text.ALLOWED_ATTR!, 'href', 'colspan', 'rowspan', 'width', 'height', 'align', 'alt'],
}

let purify: DOMPurify | undefined

export const hasMarkup = (value: string) => /[<&]/.test(value)

/** Loads the cleaner, which then works at once. */
export async function loadCleaner() {
  purify ??= (await import('dompurify')).default
}

/** The text with only the elements that may be shown; undefined until the cleaner is there. */
export const cleanMarkup = (value: string, isDocument = false) =>
  purify?.sanitize(value, isDocument ? document : text)
