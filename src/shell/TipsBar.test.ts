/*
 * Checks when the notice bar takes its low place, by opening popups at different levels above it.
 * The bar is mounted once and keeps its fixed notice, while each popup is removed before the next
 * is measured.
 */
import { createPinia } from 'pinia'
import { createApp, nextTick } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test } from 'vitest'
import { level } from '@/styles/tokens'
import { Popup } from '@/utils/popup'
import { $toast } from '@/utils/toast'
import TipsBar from './TipsBar.vue'

test('a notice lies at the foot of the screen only where no tabs can be used', async () => {
  const history = createMemoryHistory()
  const router = createRouter({ history, routes: [{ path: '/', component: {} }] })
  document.body.innerHTML = '<div id="app"></div>'
  const box = document.createElement('div')
  createApp(TipsBar).use(createPinia()).use(router).mount(box)
  $toast.fixed('预约单即将到时')
  const isLow = async (zIndex: number) => {
    const popup = Popup.new({ component: {}, zIndex })
    popup.show()
    // The bar's class changes only with the next rendering.
    await nextTick()
    const isLow = box.querySelector('.tips-bar')!.matches('.low')
    popup.destroy()
    return isLow
  }
  // A popup at `pickConfirm` leaves the bar where it is; one at `sheet` moves it down.
  expect([await isLow(level.pickConfirm), await isLow(level.sheet)]).toEqual([false, true])
})
