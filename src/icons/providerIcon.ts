import { logos } from './logos'
import { serviceIcons } from './sprite'

const isDrawn = (name: string) =>
  serviceIcons.has(name) || (name.endsWith('-o') && Object.hasOwn(logos, name.slice(0, -2)))

/**
 * The icon of a courier company. The service sends `icon_name` with or without "-o", or not at all. A product
 * of a company ("shunfeng|enjoy") has the company's icon.
 */
export function providerIcon({ icon_name, tag }: { icon_name?: string; tag?: string }) {
  const names = [String(icon_name), `${icon_name}-o`, `${String(tag).split('|')[0]}-o`]
  return names.find(isDrawn) ?? 'default-o'
}
