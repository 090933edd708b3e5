import { createApp, defineComponent, h, KeepAlive } from 'vue'
import { expect, test, vi } from 'vitest'
import { createRouter, createWebHashHistory, RouterView, type RouteLocationMatched } from 'vue-router'
import { useBack } from './useBack'

test.each([false, true])(
  'a late answer does not leave the next page too (page cached: %s)',
  async (isCached) => {
    let back = () => {}
    const form = defineComponent({
      setup() {
        back = useBack()
        return () => h('form')
      },
    })
    const router = createRouter({
      history: createWebHashHistory(),
      routes: [
        { path: '/', component: { render: () => h('ul') } },
        { path: '/form', component: form },
      ],
    })
    const shown = ({ Component }: { Component: RouteLocationMatched }) =>
      isCached ? h(KeepAlive, () => Component) : Component
    createApp({ render: () => h(RouterView, null, { default: shown }) })
      .use(router)
      .mount(document.createElement('div'))
    const step = vi.spyOn(router, 'back').mockReturnValue()

    await router.push('/')
    await router.push('/form')
    back()
    expect(step).toHaveBeenCalledOnce()
    await router.push('/')
    back()
    expect(step).toHaveBeenCalledOnce()
  },
)
