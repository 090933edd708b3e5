/*
 * Routes of the production assistant. Only the list at `/make/index` has a guard of its own,
 * `makeOpened`, which sends merchants without the assistant to the introduction.
 */
import type { RouteRecordRaw } from 'vue-router'
import { makeOpened } from '../checks'
import { page } from '../page'

/**
 * `makeOpened` may wait for a request before the list opens. If that fails, `isOpen` is still
 * missing and the result is `/make/guide`. The guide must stay without this guard, or it would
 * redirect to itself.
 */
export default [
  {
    path: '/make/index',
    name: 'makeList',
    component: page('make/index'),
    meta: { isAuth: true },
    beforeEnter: makeOpened,
  },
  { path: '/make/guide', name: 'makeGuide', component: page('make/guide/index') },
  { path: '/make/search', name: 'makeSearch', component: page('make/search') },
  { path: '/make/setting', name: 'makeSetting', component: page('make/setting/index') },
  { path: '/make/data', name: 'makeData', component: page('make/data/index') },
  { path: '/make/order', name: 'makeOrder', component: page('make/order/index') },
  { path: '/make/grade_type', name: 'makeGradeType', component: page('make/grade_type/index') },
  { path: '/make/staff', name: 'makeStaff', component: page('make/staff/index') },
  { path: '/make/report', name: 'makeReport', component: page('make/report/index') },
] satisfies RouteRecordRaw[]
