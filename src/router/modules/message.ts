/*
 * Routes for system messages and customer chats. If the client starts on `/message`, the router
 * calls `prepare`, which sets the message database going without holding up the page.
 */
import type { RouteRecordRaw } from 'vue-router'
import { showsAfter } from '@/utils/timing'
import { page } from '../page'

/** Starts the phone's message database while the page is loading, because both take a moment. */
async function prepare() {
  // The import stays inside the function, so the message centre is loaded when `prepare` runs and
  // not together with the route table.
  const start = async () => {
    const { getMsg } = await import('@/components/message/data/msgCenter')
    await getMsg()
  }
  // Nothing is awaited here: `prepare` resolves at once, and the router's wait of up to 150 ms for
  // first data isn't spent on the database. A failure of `start` goes to `showsAfter`, not to the
  // router's `catch`.
  showsAfter(start())
}

export default [
  { path: '/message', name: 'message', component: page('message/index'), meta: { prepare } },
  { path: '/message/system/list', name: 'messageSystemList', component: page('message/system/list/index') },
  {
    path: '/message/system/detail',
    name: 'messageSystemDetail',
    component: page('message/system/detail/index'),
  },
  { path: '/message/im', name: 'messageIm', component: page('message/im/index') },
  { path: '/message/setting', name: 'messageImSetting', component: page('message/im/setting/index') },
  { path: '/message/im/reply', name: 'messageImReply', component: page('message/im/reply/index') },
  { path: '/message/report', name: 'messageImReport', component: page('message/im/report/index') },
] satisfies RouteRecordRaw[]
