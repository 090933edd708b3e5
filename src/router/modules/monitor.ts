/*
 * Routes for monitoring channels. The detail is a sibling of the overview, not its child, although
 * its path continues the other's.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [
  { path: '/monitor/channel', name: 'monitorChannel', component: page('monitor/channel/index') },
  {
    path: '/monitor/channel/detail',
    name: 'monitorChannelDetail',
    component: page('monitor/channel/detail'),
  },
] satisfies RouteRecordRaw[]
