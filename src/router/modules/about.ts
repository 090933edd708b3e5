/*
 * Registers the single page at `/about`, which `page` loads on demand.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [{ path: '/about', name: 'about', component: page('about/index') }] satisfies RouteRecordRaw[]
