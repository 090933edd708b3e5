/*
 * Routes for customer reviews: list, guide, replies, appeals, data and the settings with their
 * modes, stores and tags. They are flat, so each settings page opens on its own and not inside
 * `/plugin/reviews/setting`. The list alone has a guard, which leads to the guide until that is
 * finished on this phone.
 */
import type { RouteRecordRaw } from 'vue-router'
import { guideSeen } from '../checks'
import { page } from '../page'

/**
 * With `meta.isAuth` set and no `guide` in the stored `reviewsCache`, `/plugin/reviews/list`
 * redirects to the guide. Once `guide` is set, the same address opens the list. Short names such
 * as `store`, `reply` and `data` share one namespace with the routes of all other tables: Vue
 * Router drops the earlier route when another of the same name is added, so a new route elsewhere
 * must not reuse them.
 */
export default [
  {
    path: '/plugin/reviews/list',
    name: 'reviewsList',
    component: page('plugin/reviews/list/index'),
    meta: { isAuth: true },
    beforeEnter: guideSeen('reviewsCache', '/plugin/reviews/guide'),
  },
  { path: '/plugin/reviews/guide', name: 'reviewsGuide', component: page('plugin/reviews/guide/index') },
  {
    path: '/plugin/reviews/setting',
    name: 'reviewsSetting',
    component: page('plugin/reviews/setting/index'),
  },
  {
    path: '/plugin/reviews/setting/mode',
    name: 'modeManage',
    component: page('plugin/reviews/setting/mode/index'),
  },
  {
    path: '/plugin/reviews/setting/mode/form',
    name: 'modeForm',
    component: page('plugin/reviews/setting/mode/form/index'),
  },
  {
    path: '/plugin/reviews/setting/store',
    name: 'store',
    component: page('plugin/reviews/setting/store/index'),
  },
  {
    path: '/plugin/reviews/setting/tag',
    name: 'tagManage',
    component: page('plugin/reviews/setting/tag/index'),
  },
  {
    path: '/plugin/reviews/setting/tag/form',
    name: 'tagForm',
    component: page('plugin/reviews/setting/tag/form/index'),
  },
  { path: '/plugin/reviews/appeal', name: 'appeal', component: page('plugin/reviews/appeal/index') },
  {
    path: '/plugin/reviews/list/components/reply',
    name: 'reply',
    component: page('plugin/reviews/list/components/Reply'),
  },
  {
    path: '/plugin/reviews/list/components/mould',
    name: 'mould',
    component: page('plugin/reviews/list/components/mould'),
  },
  { path: '/plugin/reviews/list/data', name: 'data', component: page('plugin/reviews/list/data/index') },
] satisfies RouteRecordRaw[]
