/*
 * Mounts the shop picker over a store filled with five platforms and drives it by clicks and
 * typing. `open` gives each test its own Pinia, mounted component and list of emitted events, so
 * that choices and closing can be checked in order.
 */
import { createApp, h, nextTick } from 'vue'
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { useImStore } from '@/store/modules/im'
import { service } from '@/utils/service'
import ChannelPicker from './ChannelPicker.vue'

function open(props: { channels?: Record<string, string>; single?: boolean } = {}) {
  const pinia = createPinia()
  // Lets the store be filled before the app exists; the component then gets the same one through
  // `use(pinia)`.
  setActivePinia(pinia)
  // `new_bind: 1` marks a shop that is still being connected. The shop of `daojia` has an empty
  // name, and that platform gets no heading below. Two platforms share one title.
  useImStore().channel = {
    eleme: { name: '饿了么', data: [{ id: 3, name: '武林店（饿）', tag: 'eleme' }] },
    velmora: {
      name: '维墨',
      data: [
        { id: 1, name: '武林店', tag: 'velmora' },
        { id: 2, name: '柯桥店', tag: 'velmora', new_bind: 1 },
      ],
    },
    daojia: { name: '京东秒送', data: [{ id: 4, name: '', tag: 'daojia' }] },
    tuangou: { name: '维墨团购', data: [{ id: 5, name: '武林店团购', tag: 'tuangou' }] },
    velmoratg: { name: '维墨团购', data: [{ id: 6, name: '武林店到店', tag: 'velmoratg' }] },
  }
  const root = document.createElement('div')
  // Choice and closing go into one list, so it also proves that the choice is emitted before
  // `close`.
  const events: unknown[] = []
  const onSelect = (channels: object) => events.push(channels)
  const onClose = () => events.push('close')
  createApp(() => h(ChannelPicker, { ...props, onSelect, onClose }))
    .use(pinia)
    .mount(root)
  const buttons = () => [...root.querySelectorAll('button')]
  const tap = async (name: string) => {
    // Compares the whole trimmed text, so a shop that is being connected is found by its name plus
    // `接入中`.
    buttons()
      .find(({ textContent }) => textContent?.trim() === name)!
      .click()
    await nextTick()
  }
  return { root, events, tap, foot: () => buttons().at(-1)! }
}

test('several shops are chosen, none that is being connected, and count when it closes', async () => {
  const { events, tap, foot } = open({ channels: { 1: '武林店' } })
  await tap('武林店')
  // The first tap took away the preselected shop, and an empty choice stands for all shops.
  expect(foot().textContent).toBe('全部店铺')
  await tap('武林店')
  await tap('柯桥店接入中')
  await tap('武林店（饿）')
  expect(foot().textContent).toBe('已选2个店铺')
  foot().click()
  expect(events).toEqual([{ 1: '武林店', 3: '武林店（饿）' }, 'close'])
  expect(service.getMessageFilterParamsAction()).toEqual(events[0])
})

test('with `single` a tap takes the place of the former shop and closes', async () => {
  const one = open({ single: true, channels: { 1: '武林店' } })
  await one.tap('武林店（饿）')
  expect(one.events).toEqual([{ 3: '武林店（饿）' }, 'close'])
  const all = open({ single: true, channels: { 1: '武林店' } })
  await all.tap('全部店铺')
  expect(all.events).toEqual([{}, 'close'])
})

test('a search lists the platforms in their usual order', async () => {
  const { root } = open()
  const headings = () => [...root.querySelectorAll('h2')].map(({ textContent }) => textContent)
  const all = ['饿了么', '维墨', '维墨团购', '维墨团购']
  expect(headings()).toEqual(all)
  const input = root.querySelector('input')!
  const search = (keyword: string) => {
    input.value = keyword
    input.dispatchEvent(new Event('input'))
  }
  search('武林')
  // Without a keyword the headings keep the store's order, with 饿了么 first; during a search it
  // comes last.
  await vi.waitFor(() => expect(headings()).toEqual(['维墨', '维墨团购', '维墨团购', '饿了么']))
  expect(root.textContent).not.toContain('柯桥店')
  search('')
  await vi.waitFor(() => expect(headings()).toEqual(all))
})
