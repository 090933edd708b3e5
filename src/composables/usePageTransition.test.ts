/*
 * Checks the direction of page transitions with a real router, whose memory history leaves
 * `window.history.state` alone, so the test sets the positions itself.
 */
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
  /** As in a browser, the history has already changed when the router starts. */
  async function step(path: string, position: number) {
    history.replaceState({ position }, '')
    await router.push(path)
    return transition.value
  }
  await step('/', 0)
  expect([await step('/my', 1), await step('/report', 2)]).toEqual(['fadeInRight', 'fadeInRight'])

  const end = router.beforeEach(() => false)
  // The refused step must leave the stored position at 2. Had it stored 1, the next step would
  // compare 1 with 1 and give `fadeInRight`.
  expect(await step('/my', 1)).toBe('fadeInRight')
  end()
  expect(await step('/my', 1)).toBe('fadeInLeft')
})
