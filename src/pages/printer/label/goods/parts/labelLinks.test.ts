import { expect, test } from 'vitest'
import { foldTicks, linksOf, writeLinks } from './labelLinks'

const goods = (...ids: (string | number)[]) =>
  ids.map((source_id) => ({ id: source_id, source_id, name: '' }))

test.each([
  ['what is on other pages stays linked', ['1', '2', '9'], [1, 2, 3], ['2', '3'], ['9', '2', '3']],
  ['ticks of a former page count', ['1'], [1], ['1', '7'], ['1', '7']],
  ['nothing was linked', undefined, [1, 2], ['2'], ['2']],
])('%s', (_case, linked, listed, ticked, links) => {
  expect(foldTicks(linked, goods(...listed), ticked)).toEqual(links)
})

test('the later of two lists for a shop holds; a shop without goods is left out', () => {
  const links = linksOf({
    goods: { goods: [{ 30100: ['1'], 30200: ['2'] }, { 30100: ['3'] }, { 30300: [] }] },
  })
  expect(JSON.parse(writeLinks(links))).toEqual({ 30100: ['3'], 30200: ['2'] })
  expect(writeLinks(linksOf({}))).toBe('{}')
})
