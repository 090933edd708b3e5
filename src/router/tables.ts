import type { RouteRecordRaw } from 'vue-router'
import { page } from './page'

const { './modules/order.ts': orders = [], ...areas } = import.meta.glob<RouteRecordRaw[]>('./modules/*.ts', {
  eager: true,
  import: 'default',
})

// Every page but the login page waits for it, so it comes in the same file.
export { useInitStore } from '@/store/modules/init'

/** The order list, where the client starts, and its own pages. */
export const first = orders

/** All other pages. An area adds its pages in its own file under `modules`. */
export const others: RouteRecordRaw[] = [
  ...Object.values(areas).flat(),
  { path: '/error/404', name: 'error404', component: page('error/404'), meta: { title: '页面不存在' } },
  { path: '/:rest(.*)*', redirect: '/error/404' },
]
