import { createApp, effectScope } from 'vue'
import { expect, test } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { usePageTransition } from './usePageTransition'

test('a step that led nowhere changes no way in which pages come', async () => {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:page(.*)*', component: {} }],
  })
  const transition = createApp({})
    .use(router)
    .runWithContext(() => effectScope().run(usePageTransition)!)
  /** The browser has made its step by the time the router hears of it. */
  async function step(path: string, position: number) {
    history.replaceState({ position }, '')
    await router.push(path)
    return transition.value
  }
  await step('/', 0)
  expect([await step('/my', 1), await step('/report', 2)]).toEqual(['fadeInRight', 'fadeInRight'])

  const end = router.beforeEach(() => false)
  expect(await step('/my', 1)).toBe('fadeInRight')
  end()
  expect(await step('/my', 1)).toBe('fadeInLeft')
})
