/*
 * Checks that a cell with an empty title still draws its tips, followed by the `extra` slot.
 */
import { createApp, h } from 'vue'
import { expect, test } from 'vitest'
import QvrCell from './QvrCell.vue'

test('a row without a title still shows what stands below it', () => {
  const root = document.createElement('div')
  createApp(() => h(QvrCell, { title: '', tips: '其他时间' }, { extra: () => '余额: 12元' })).mount(root)
  expect(root.textContent).toBe('其他时间余额: 12元')
})
