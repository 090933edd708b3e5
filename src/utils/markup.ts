const entities: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
}

/** Escapes a name or title for use in HTML, so that it shows exactly as it is. */
export const escapeText = (text: string | number = '') =>
  String(text).replace(/[&<>"']/g, (sign) => entities[sign]!)

/** Highlights words in a dialog's text. */
export const highlight = (text: string | number) => `<em class="em em-value">${escapeText(text)}</em>`
