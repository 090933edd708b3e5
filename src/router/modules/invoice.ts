/*
 * Routes for invoices: list, form, resending and detail. All four are top-level, so the page that
 * opens takes the place of the former one.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [
  { path: '/invoice/list', name: 'invoiceList', component: page('invoice/list/index') },
  { path: '/invoice/form', name: 'invoiceForm', component: page('invoice/form/index') },
  { path: '/invoice/resend', name: 'invoiceResend', component: page('invoice/resend/index') },
  { path: '/invoice/detail', name: 'invoiceDetail', component: page('invoice/detail/index') },
] satisfies RouteRecordRaw[]
