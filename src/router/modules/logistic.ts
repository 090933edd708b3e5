/*
 * Routes for delivery services, with their settings and their sorting as separate top-level pages
 * beside the main one.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [
  { path: '/logistic', name: 'logistic', component: page('logistic/index') },
  { path: '/logistic/setting', name: 'logisticSetting', component: page('logistic/setting/index') },
  { path: '/logistic/sort', name: 'logisticSort', component: page('logistic/sort/index') },
] satisfies RouteRecordRaw[]
