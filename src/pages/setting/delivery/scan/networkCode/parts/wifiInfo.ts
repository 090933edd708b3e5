const hex = (code: number) => code.toString(16).toUpperCase()

/**
 * The form in which a scan box reads a Wi-Fi name: characters up to U+00FF as their code, others as UTF-8 bytes,
 * and "-" where the two kinds meet, except after the first character.
 */
export function toHex(text = '') {
  const characters = [...text]
  const isWide = (at: number) => characters[at]!.codePointAt(0)! > 0xff
  return characters
    .map((character, at) => {
      const code = isWide(at)
        ? Array.from(new TextEncoder().encode(character), hex).join('')
        : hex(character.codePointAt(0)!)
      const isInner = at > 0 && at < characters.length - 1
      return isInner && isWide(at) !== isWide(at + 1) ? `${code}-` : code
    })
    .join('')
}

/** The text that a scan box reads from the screen to join a Wi-Fi network. The order of the fields matters. */
export const wifiInfo = (name = '', password = '') =>
  JSON.stringify({
    ssid: toHex(name),
    pwd: password,
    type: /[\u4e00-\u9fff]/.test(name) ? 1 : 0,
    event: 'wifi_config',
  })
