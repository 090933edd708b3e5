import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [
  { path: '/message', name: 'message', component: page('message/index') },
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
