/*
 * Mounts `ShopChoice` and taps its rows by their text, in one sequence where every tap starts from
 * the ids that the previous one left.
 */
import { expect, test } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import type { ShopGroups } from '@/types/goods'
import ShopChoice from './ShopChoice.vue'
import { checkedShops, type ShopId } from './shopGroups'

/**
 * Ids come as numbers and as strings, and must leave the component in the type they had. One
 * platform has no shops.
 */
const groups: ShopGroups = {
  eleme: {
    name: '饿了么',
    channels: [
      { id: 11, name: '一店' },
      { id: '12', name: '二店', checked: '1' },
    ],
  },
  weidian: { name: '微店', channels: [] },
  ebai: { name: '零售', channels: [{ id: 9, name: '三店' }] },
}

test('a platform is ticked while one of its shops is, and ticks or clears them all', async () => {
  const ids = ref<ShopId[]>(checkedShops(groups))
  const place = document.createElement('div')
  // Plays the parent: the component sees a new choice only once `ids` is passed back to it.
  const update = (chosen: ShopId[]) => (ids.value = chosen)
  createApp(() => h(ShopChoice, { groups, ids: ids.value, 'onUpdate:ids': update })).mount(place)
  const rows = () => [...place.querySelectorAll('button')]
  const ticked = () =>
    rows()
      .filter((row) => row.getAttribute('aria-checked') === 'true')
      .map(({ textContent }) => textContent)
  const tap = async (name: string) => {
    rows()
      .find(({ textContent }) => textContent === name)!
      .click()
    // Vue renders after the current tick, so the rows would still show the old ticks without this
    // wait.
    await nextTick()
    return [ticked(), ids.value]
  }

  expect(ticked()).toEqual(['饿了么', '二店'])
  expect(await tap('三店')).toEqual([
    ['饿了么', '零售', '二店', '三店'],
    ['12', 9],
  ])
  expect(await tap('二店')).toEqual([['零售', '三店'], [9]])
  // The ids keep the order of the list, no matter which shop was tapped first.
  expect(await tap('饿了么')).toEqual([
    ['饿了么', '零售', '一店', '二店', '三店'],
    [11, '12', 9],
  ])
  expect(await tap('一店')).toEqual([
    ['饿了么', '零售', '二店', '三店'],
    ['12', 9],
  ])
  expect(await tap('饿了么')).toEqual([['零售', '三店'], [9]])
  // No id can stand for a platform without shops: it gets its tick while the ids stay [9].
  expect(await tap('微店')).toEqual([['微店', '零售', '三店'], [9]])
})
