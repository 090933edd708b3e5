/*
 * Routes for picking orders: list, guide, detail and report. Only the list sends the user to the
 * guide first.
 */
import type { RouteRecordRaw } from 'vue-router'
import { guideSeen } from '../checks'
import { page } from '../page'

/**
 * The guard needs both `meta.isAuth` and a `guide` entry in the stored `orderPickCache`: without
 * the former it lets everyone pass, without the latter it redirects to `/pick/guide`.
 */
export default [
  {
    path: '/pick/list',
    name: 'orderPickList',
    component: page('pick/list/index'),
    meta: { isAuth: true },
    beforeEnter: guideSeen('orderPickCache', '/pick/guide'),
  },
  { path: '/pick/guide', name: 'orderPickGuide', component: page('pick/guide/index') },
  { path: '/pick/detail', name: 'orderPickDetail', component: page('pick/detail/index') },
  { path: '/pick/report', name: 'orderPickReport', component: page('pick/report/index') },
] satisfies RouteRecordRaw[]
