/*
 * Binds the single address `/webview` to a page loaded on entry.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [
  { path: '/webview', name: 'webview', component: page('webview/index') },
] satisfies RouteRecordRaw[]
