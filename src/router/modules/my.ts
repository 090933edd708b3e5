/*
 * Registers the single page at `/my`, loaded on demand through `page`.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [{ path: '/my', name: 'my', component: page('my/index') }] satisfies RouteRecordRaw[]
