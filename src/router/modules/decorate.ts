/*
 * Registers the single page at `/decorate`, loaded on demand through `page`.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [
  { path: '/decorate', name: 'decorate', component: page('decorate/index') },
] satisfies RouteRecordRaw[]
