/*
 * Binds the shop list and the shop form to pages loaded on entry.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [
  { path: '/shop/list', name: 'shopList', component: page('shop/list/index') },
  { path: '/shop/form', name: 'shopForm', component: page('shop/form/index') },
] satisfies RouteRecordRaw[]
