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
 * Adds the order list, and the other pages once the first page is drawn: making all their routes holds up a phone for a
 * moment. On a busy phone, the user may tap or go back before that: then they are added at once.
 */
export function addHome(router: Router) {
  router.addRoute(home)
  const addOthers = () => addPages(router)
  for (const event of ['pointerdown', 'keydown'])
    window.addEventListener(event, addOthers, { capture: true, once: true })
  router.options.history.listen(addOthers)
  // A page in the background is never drawn.
  const drawn = () => Promise.race([painted(), wait(1000)])
  void router.isReady().then(drawn, drawn).then(addOthers)
}
