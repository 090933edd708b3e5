import type { RouteRecordRaw } from 'vue-router'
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
