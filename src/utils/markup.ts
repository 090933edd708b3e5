const entities: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
}

/** A name or title that goes into a text with markup: it reads as it stands. */
export const escapeText = (text: string | number = '') =>
  String(text).replace(/[&<>"']/g, (sign) => entities[sign]!)

/** Words that a dialog's text sets apart. */
export const highlight = (text: string | number) => `<em class="em em-value">${escapeText(text)}</em>`
