/*
 * Gives the channel overview and its form separate routes, neither nested in the other.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [
  { path: '/channel', name: 'channel', component: page('channel/index') },
  { path: '/channel/form', name: 'channelForm', component: page('channel/form') },
] satisfies RouteRecordRaw[]
