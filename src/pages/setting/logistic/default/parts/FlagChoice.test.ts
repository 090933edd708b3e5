/*
 * Mounts the choice component with a real router and store against a mocked service that keeps the
 * chosen ids in memory. One save arrives but its answer is lost, then the user takes the choice
 * back and saves again.
 */
import { createPinia } from 'pinia'
import { createApp, h } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { toast } from '@/utils/toast'
import FlagChoice from './FlagChoice.vue'

test('what is taken back after a save without an answer is sent, too; other shops keep what they have', async () => {
  /** What the service has: each shop's providers, and those chosen. */
  const shops = { 一店: [1, 2], 二店: [3], 三店: [4] }
  let chosen = [1]
  let isLost = true
  vi.spyOn($api, 'call').mockImplementation(async (path, fields) => {
    if (path === '/logistic/shops/') {
      const entry = (id: number) => ({ id, tag: `t${id}`, name: `配送${id}`, is_quick: +chosen.includes(id) })
      return { data: Object.entries(shops).map(([name, ids]) => ({ name, logistic: ids.map(entry) })) }
    }
    if (path !== '/logistic/setting/') return {}
    // A save replaces the whole list, so an id missing from the request is gone. The final [1, 4]
    // thus needs a request that includes the other phone's 4.
    chosen = String(fields!.ids).split(',').map(Number)
    // Thrown after `chosen` is set: the service has saved, and only the answer is lost.
    if (isLost) throw { message: '网络开小差' }
    return {}
  })

  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  await router.push('/')
  const root = document.createElement('div')
  createApp(() => h(FlagChoice, { input: { flag: 'is_quick' } }))
    .use(createPinia())
    .use(router)
    .mount(root)
  const tap = (text: string) =>
    [...root.querySelectorAll<HTMLElement>('button, [role]')]
      .find((each) => each.textContent!.includes(text))!
      .click()
  // `tap` throws while no element has the text, so this retries until the list is drawn.
  await vi.waitFor(() => tap('配送2'))
  tap('保存设置')
  await vi.waitFor(() => expect(toast.value?.text).toBe('网络开小差'))
  expect(chosen).toEqual([1, 2])

  // Another phone chooses for the third shop meanwhile.
  chosen.push(4)
  isLost = false
  tap('配送2')
  await vi.waitFor(() => {
    tap('保存设置')
    expect(toast.value?.text).toBe('设置保存成功')
  })
  expect(chosen).toEqual([1, 4])
})
