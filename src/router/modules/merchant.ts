/*
 * Registers the single page at `/merchant/list`, loaded on demand through `page`.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [
  { path: '/merchant/list', name: 'merchantList', component: page('merchant/list/index') },
] satisfies RouteRecordRaw[]
