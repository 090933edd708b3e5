/*
 * Registers the single page at `/juhe/guide`, loaded on demand through `page`.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [
  { path: '/juhe/guide', name: 'juheGuide', component: page('juhe/guide/index') },
] satisfies RouteRecordRaw[]
