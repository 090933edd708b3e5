/*
 * Registers the single page at `/pc`, loaded on demand through `page`.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [{ path: '/pc', name: 'pc', component: page('pc/index') }] satisfies RouteRecordRaw[]
