import { expect } from 'vitest'
import type { Router } from 'vue-router'
import { flow, superAdmin } from './harness'

type Root = HTMLElement & { __vue_app__: { config: { globalProperties: { $router: Router } } } }

flow('every page opens without an error', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/pc' })
  await page.getByText('电脑浏览器访问如下网址').waitFor()
  const router = await page.evaluateHandle(
    () => document.querySelector<Root>('#root')!.__vue_app__.config.globalProperties.$router,
  )
  const names = await router.evaluate(({ getRoutes }) =>
    getRoutes().flatMap(({ name }) => String(name ?? '') || []),
  )
  expect(names).toHaveLength(200)

  const errors: string[] = []
  let opened = ''
  page.on('console', (message) => {
    if (message.type() === 'error') errors.push(`${opened}: ${message.text()}`)
  })
  for (opened of names) await router.evaluate(({ push }, name) => push({ name }), opened)
  expect(errors).toEqual([])
})

flow('an unknown address leads home', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/no/such/page' })
  await page.getByText('返回首页').click()
  await page.waitForURL(/#\/$/)
})

flow('the back key leads from the first page after the login page back to it', async ({ open }) => {
  const page = await open({ path: '/login' })
  await page.getByText('忘记密码').click()
  await page.waitForURL(/#\/login\/forget$/)
  await page.evaluate(() => history.back())
  await page.waitForURL(/#\/login$/)
})
