/*
 * Mounts `QuoteCard` with and without `ticks`, and checks the stores it lists and the tap on its
 * picture.
 */
import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import QuoteCard from './QuoteCard.vue'

/**
 * `shopArr` is one text with commas: the plain card must cut it at the first, the tickable one
 * shows it whole.
 */
const goods = { id: 1, name: '海盐可颂', shopArr: '文三路店,丰潭路店' }
const ticks = { isTicked: () => false, toggle: vi.fn() }

test.each([
  ['shows its first store', {}, ['文三路店']],
  ['shows all stores in one line if it can be ticked', { ticks }, [goods.shopArr]],
])("a quote %s, and its picture takes taps for the card's goods", (_, own, stores) => {
  const onOpen = vi.fn()
  const root = document.createElement('div')
  createApp(QuoteCard, { goods, review: vi.fn(), onOpen, ...own }).mount(root)
  expect([...root.querySelectorAll('li')].map(({ textContent }) => textContent)).toEqual(stores)
  root.querySelector('img')!.click()
  expect(onOpen).toHaveBeenCalledOnce()
})
