/*
 * Routes for after-sales claims, from the list and its search to the application form and the
 * detail. None is a child of another, so the detail takes the list's place instead of rendering
 * inside it.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [
  {
    path: '/claim/list',
    name: 'claimList',
    component: page('claim/list/index'),
    meta: { title: '售后理赔', requireAuth: true },
  },
  {
    path: '/claim/search',
    name: 'claimSearch',
    component: page('claim/search/index'),
    meta: { title: '售后理赔', requireAuth: true },
  },
  {
    path: '/claim/form',
    name: 'claimForm',
    component: page('claim/form/index'),
    meta: { title: '理赔申请', requireAuth: true },
  },
  {
    path: '/claim/detail',
    name: 'claimDetail',
    component: page('claim/detail/index'),
    meta: { title: '理赔详情', requireAuth: true },
  },
] satisfies RouteRecordRaw[]
