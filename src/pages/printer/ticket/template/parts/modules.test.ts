/*
 * Drags one module among the shown ones and checks where it lands in the full template, hidden
 * modules included.
 */
import { expect, test } from 'vitest'
import type { TemplateModule } from '@/types/ticket'
import { moveModule } from './modules'

/** Modules with capital letters are shown, the others are hidden. */
test.each([
  ['up, past a hidden one', 'AbCD', 'DAC', 'D', 'DAbC'],
  ['down, past a hidden one', 'AbCD', 'CAD', 'A', 'bCAD'],
  ['right after the one above it', 'AbCD', 'ADC', 'D', 'ADbC'],
  ['to the top, where a hidden one stays first', 'aBC', 'CB', 'C', 'aCB'],
  ['to the end', 'ABcd', 'BA', 'A', 'BAcd'],
  ['back to where it was', 'AbC', 'AC', 'C', 'AbC'],
])('a module is dragged %s', (_way, before, shown, dragged, after) => {
  // One object per letter, shared by the lists, because `moveModule` finds modules by identity.
  const known = new Map([...before].map((type) => [type, { type } as TemplateModule]))
  const modules = (types: string) => [...types].map((type) => known.get(type)!)
  // With 'DAC', D has nothing above it and goes before A, which gives 'DAbC'.
  const moved = moveModule(modules(before), modules(shown), known.get(dragged)!)
  expect(moved.map(({ type }) => type).join('')).toBe(after)
})
