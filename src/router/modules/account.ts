/*
 * Two top-level routes: the form opens as a page of its own, not inside the list.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [
  { path: '/account/list', name: 'accountList', component: page('account/list/index') },
  { path: '/account/form', name: 'accountForm', component: page('account/form/index') },
] satisfies RouteRecordRaw[]
