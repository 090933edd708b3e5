import type { Router, RouteRecordRaw } from 'vue-router'
import { painted, wait } from '@/utils/timing'
import { page } from './page'

const areas = import.meta.glob<RouteRecordRaw[]>('./modules/*.ts', { eager: true, import: 'default' })

// Every page except the login page waits for `useInitStore`, so it is exported here and ends up in the same file.
export { useInitStore } from '@/store/modules/init'

/** Every page of the client. An area adds its pages in its own file under `modules`. */
export const records: RouteRecordRaw[] = [
  ...Object.values(areas).flat(),
  { path: '/error/404', name: 'error404', component: page('error/404'), meta: { title: '页面不存在' } },
  { path: '/:rest(.*)*', redirect: '/error/404' },
]

const home = records.find(({ path }) => path === '/')!

/** Adds the routes of all pages. Until then, the route "boot" stands for those that are missing. */
export function addPages(router: Router) {
  if (!router.hasRoute('boot')) return
  router.removeRoute('boot')
  for (const record of records) if (record !== home) router.addRoute(record)
}

/**
 * Adds the order list, and the other pages once it is drawn: making all their routes holds up a phone for a moment.
 * Nobody can tap anything before.
 */
export function addHome(router: Router) {
  router.addRoute(home)
  const stop = router.afterEach(() => {
    stop()
    // A page in the background is never drawn.
    void Promise.race([painted(), wait(1000)]).then(() => addPages(router))
  })
}
