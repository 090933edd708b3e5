/*
 * Binds the two `/scan` addresses to pages that load on entry.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [
  { path: '/scan', name: 'scan', component: page('scan/index') },
  { path: '/scan/check', name: 'scanCheck', component: page('scan/check/index') },
] satisfies RouteRecordRaw[]
