/*
 * Registers the single page at `/report`, loaded on demand through `page`.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [
  { path: '/report', name: 'report', component: page('report/index') },
] satisfies RouteRecordRaw[]
