/*
 * Serves the client's icons as one virtual module that maps names to SVG shapes. An icon's shape
 * comes from the project's own drawings if they have it, otherwise from the Tabler set; logos
 * become coloured tiles with a letter. An unknown drawing throws, so the module fails to load.
 */
import { icons as tabler } from '@iconify-json/tabler'
import type { Plugin } from 'vite'
import { drawings } from '../src/icons/drawings.ts'
import { logos } from '../src/icons/logos.ts'
import { icons } from '../src/icons/names.ts'

const pen =
  'fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"'

function draw(drawing: string) {
  // A second word, whatever it says, asks for thicker lines: 2.6 instead of 2.
  const [name, strong] = drawing.split(' ')
  const own = drawings[name]
  const body = own ? `<g ${pen}>${own}</g>` : tabler.icons[name]?.body
  if (!body) throw new Error(`There is no drawing "${name}" for an icon`)
  return strong ? body.replace('stroke-width="2"', 'stroke-width="2.6"') : body
}

const drawTile = ([letter, colour]: [string, string]) =>
  `<rect width="24" height="24" rx="5.5" fill="${colour}"/>` +
  `<text x="12" y="16.6" font-size="12.6" font-weight="700" text-anchor="middle" fill="#fff">${letter}</text>`

/** The SVG shapes of all icons and logos, by name. */
export const drawAll = (): Record<string, string> =>
  Object.fromEntries([
    ...Object.entries(icons).map(([name, drawing]) => [name, draw(drawing)]),
    ...Object.entries(logos).map(([key, tile]) => [`${key}-o`, drawTile(tile)]),
  ])

const notice = 'Tabler Icons, MIT License, Copyright (c) 2020-2026 Paweł Kuna'

/** Takes the named icons, and no others, out of the icon set: the client imports them as "virtual:icons". */
export function iconDrawings(): Plugin {
  return {
    name: 'icon-drawings',
    // By Rollup's convention, the `\0` in front tells other plugins to leave this id alone.
    resolveId: (id) => (id === 'virtual:icons' ? '\0icons' : undefined),
    load: (id) =>
      id === '\0icons' ? `export default ${JSON.stringify({ notice, ...drawAll() })}` : undefined,
  }
}
