import { icons as tabler } from '@iconify-json/tabler'
import type { Plugin } from 'vite'
import { drawings } from '../src/icons/drawings.ts'
import { logos } from '../src/icons/logos.ts'
import { icons } from '../src/icons/names.ts'

const pen =
  'fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"'

function draw(drawing: string) {
  const [name, strong] = drawing.split(' ')
  const own = drawings[name]
  const body = own ? `<g ${pen}>${own}</g>` : tabler.icons[name]?.body
  if (!body) throw new Error(`There is no drawing "${name}" for an icon`)
  return strong ? body.replace('stroke-width="2"', 'stroke-width="2.6"') : body
}

const drawTile = ([letter, colour]: [string, string]) =>
  `<rect width="24" height="24" rx="5.5" fill="${colour}"/>` +
  `<text x="12" y="16.6" font-size="12.6" font-weight="700" text-anchor="middle" fill="#fff">${letter}</text>`

const symbol = (name: string, body: string) => `<symbol id="qvr-${name}" viewBox="0 0 24 24">${body}</symbol>`

/** All icons and logos as SVG symbols "qvr-<name>". */
export const drawSymbols = () =>
  [
    ...Object.entries(icons).map(([name, drawing]) => symbol(name, draw(drawing))),
    ...Object.entries(logos).map(([key, tile]) => symbol(`${key}-o`, drawTile(tile))),
  ].join('')

const notice = '<!-- Tabler Icons, MIT License, Copyright (c) 2020-2026 Paweł Kuna -->'

/** Takes the named icons, and no others, out of the icon set: the client imports them as "virtual:icons". */
export function iconSprite(): Plugin {
  return {
    name: 'icon-sprite',
    resolveId: (id) => (id === 'virtual:icons' ? '\0icons' : undefined),
    load: (id) => (id === '\0icons' ? `export default ${JSON.stringify(notice + drawSymbols())}` : undefined),
  }
}
