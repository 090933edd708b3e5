/*
 * Reads goods links out of printer data, changes them by key and checks the JSON that goes back.
 */
import { expect, test } from 'vitest'
import { linkKey, linksOf, writeLinks } from './labelLinks'

test('the later of two lists for a shop holds; a shop without goods is left out', () => {
  const links = linksOf({
    goods: {
      goods: [{ 30100: ['1'], 30200: ['2', 'a b'] }, { 30100: ['3'] }, { 30300: [] }, { 30400: [5] }],
    },
  })
  // Shop 30400 loses its one link here, so its list is left out.
  links[linkKey(30400, { source_id: 5 })] = undefined
  links[linkKey('30100', { source_id: '4' })] = '4'
  expect(JSON.parse(writeLinks(links))).toEqual({ 30100: ['3', '4'], 30200: ['2', 'a b'] })
  expect(writeLinks(linksOf({}))).toBe('{}')
})
