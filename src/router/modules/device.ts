/*
 * Registers the single page at `/device`, loaded on demand through `page`.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [
  { path: '/device', name: 'device', component: page('device/index') },
] satisfies RouteRecordRaw[]
