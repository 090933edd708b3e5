import { logos } from './logos'
import { serviceIcons } from './sprite'

const isDrawn = (name: string) =>
  serviceIcons.has(name) || (name.endsWith('-o') && Object.hasOwn(logos, name.slice(0, -2)))

/**
 * The icon of a delivery provider. The service names it with or without "-o", or not at all; a product of a
 * provider ("shunfeng|enjoy") has that provider's icon.
 */
export function providerIcon({ icon_name, tag = '' }: { icon_name?: string; tag?: string }) {
  const names = [icon_name ?? '', `${icon_name}-o`, `${tag.split('|')[0]}-o`]
  return names.find(isDrawn) ?? 'default-o'
}
