/*
 * Registers the single page at `/outer/logistic_recharge`, loaded on demand through `page`.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [
  {
    path: '/outer/logistic_recharge',
    name: 'outerLogisticRecharge',
    component: page('outer/logistic_recharge/index'),
  },
] satisfies RouteRecordRaw[]
