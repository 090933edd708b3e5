/*
 * Mounts the real notice bar on a real notice state, clicks each of its buttons and checks that
 * nothing was thrown and the notice is gone. The other inputs of the dispatch are stubs.
 */
import { createApp, h, nextTick, reactive } from 'vue'
import { createPinia } from 'pinia'
import { routerKey, type Router } from 'vue-router'
import { expect, test } from 'vitest'
import type { NoticeAction } from '@/types/delivery'
import NoticeBar from './NoticeBar.vue'
import { rowStyle } from './style'
import type { Dispatch } from './useDispatch'
import { useDispatchNotice } from './useDispatchNotice'

test('a button that came without its action does nothing, and the others work', async () => {
  // The cast lets the first button lack its `event`. The second has an icon but no text, so it
  // adds nothing to the text expected below.
  const buttons = [{ text: '新功能' }, { icon: 'ui-close', event: { type: 'CLOSE' } }] as NoticeAction[]
  const unused = () => ({})
  const root = document.createElement('div')
  const app = createApp({
    setup() {
      const inputs = { context: unused, click: unused, view: unused, onModeChanged: unused, reload: unused }
      const notices = useDispatchNotice({ style: rowStyle, ...inputs })
      notices.takeNotice({ id: 9, title: '价格一目了然', buttons })
      const dispatch = reactive({ style: rowStyle, ...notices }) as unknown as Dispatch
      return () => h(NoticeBar, { dispatch })
    },
  })
  const failures: unknown[] = []
  // Vue passes errors from click listeners to this handler; collected here, they can be compared
  // with an empty list.
  app.config.errorHandler = (error) => failures.push(error)
  app
    .use(createPinia())
    .provide(routerKey, {} as Router)
    .mount(root)

  expect(root.textContent).toBe('价格一目了然新功能')
  for (const button of root.querySelectorAll('button')) button.click()
  await nextTick()
  expect([failures, root.textContent]).toEqual([[], ''])
})
