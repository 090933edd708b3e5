/*
 * Binds the single address `/test` to a page loaded on entry.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [{ path: '/test', name: 'test', component: page('test/index') }] satisfies RouteRecordRaw[]
