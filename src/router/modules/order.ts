/*
 * Routes for orders, with the order list at `/` as the main page. Delivery and detail are its
 * children, so the list's record is matched along with them. The remaining pages are top-level and
 * take the list's place.
 */
import type { RouteRecordRaw } from 'vue-router'
import { prepareOrders } from '@/pages/order/parts/useOrderList'
import OrderIndex from '@/pages/order/index.vue'
import { page } from '../page'

/**
 * The router calls `prepare` for each matched record when the client starts, so a start on
 * `/order/detail` requests the list's orders too. `String` turns the query into text: `/?status=3`
 * gives "3", and a missing status gives "undefined", which `prepareOrders` has to cope with. The
 * children's paths begin with a slash and are therefore taken as they stand, not appended to the
 * parent's.
 */
export default [
  {
    path: '/',
    name: 'orderIndex',
    // The main page is loaded together with the route tables, not on demand.
    component: OrderIndex,
    meta: { prepare: ({ query }) => prepareOrders(String(query.status)) },
    children: [
      { path: '/order/delivery', name: 'orderDelivery', component: page('order/delivery') },
      { path: '/order/detail', name: 'orderDetail', component: page('order/detail') },
    ],
  },
  { path: '/order/map', name: 'orderMap', component: page('order/map') },
  { path: '/order/query', name: 'orderQuery', component: page('order/query') },
  { path: '/order/group', name: 'orderGroup', component: page('order/group') },
  { path: '/order/form', name: 'orderForm', component: page('order/form/index') },
  { path: '/order/search', name: 'orderSearch', component: page('order/search') },
  {
    path: '/order/speech',
    name: 'orderSpeech',
    component: page('order/speech'),
    meta: { transition: 'slideInUp' },
  },
] satisfies RouteRecordRaw[]
