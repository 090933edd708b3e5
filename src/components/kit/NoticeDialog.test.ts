/*
 * Closes notices and checks which id is remembered as the last one seen.
 */
import { createApp, h } from 'vue'
import { expect, test } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { service } from '@/utils/service'
import NoticeDialog from './NoticeDialog.vue'

const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })

// Each row starts from 7: a higher id, 8, replaces it, while 3 is lower and a notice without an id
// has none to store.
test.each([
  [{ id: 8 }, 8],
  [{ id: 3 }, 7],
  [{ title: 'APP评分' }, 7],
])('closing %o leaves %i as the last notice seen', (dialogInfo, last) => {
  service.setNotifyDialogById(7)
  const root = document.createElement('div')
  createApp(() => h(NoticeDialog, { dialogInfo }))
    .use(router)
    .mount(root)
  root.querySelector<HTMLElement>('[aria-label="关闭"]')!.click()
  expect(service.getNotifyDialogById()).toBe(last)
})
