/*
 * Routes for printers and what they print. Ticket, paper, card and label are children of
 * `/printer` and share its page as their frame, while forms, templates and the goods picker are
 * top-level and open without that frame.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

/**
 * `/printer` itself never stays open: it redirects to `/printer/ticket`, and Vue Router carries
 * the query along, so `/printer?a=1` becomes `/printer/ticket?a=1`. If the ticket path changes,
 * the redirect must change with it. A new form belongs outside `children` unless it should appear
 * within the printer page.
 */
export default [
  {
    path: '/printer',
    name: 'printer',
    component: page('printer/index'),
    redirect: '/printer/ticket',
    children: [
      { path: '/printer/ticket', name: 'printerTicket', component: page('printer/ticket/index') },
      { path: '/printer/paper', name: 'printerPaper', component: page('printer/paper/index') },
      { path: '/printer/card', name: 'printerCard', component: page('printer/card/index') },
      { path: '/printer/label', name: 'printerLabel', component: page('printer/label/index') },
    ],
  },
  { path: '/printer/ticket/form', name: 'printerDetail', component: page('printer/ticket/form/index') },
  {
    path: '/printer/ticket/template',
    name: 'printerTemplate',
    component: page('printer/ticket/template/index'),
  },
  { path: '/printer/buy', name: 'printerBuy', component: page('printer/buy') },
  { path: '/printer/cloud/form', name: 'printerCloudForm', component: page('printer/cloud/form/index') },
  { path: '/printer/paper/tpl', name: 'printerPaperTpl', component: page('printer/paper/template/index') },
  { path: '/printer/label/form', name: 'labelDetail', component: page('printer/label/form/index') },
  { path: '/printer/label/goods', name: 'goodsPicker', component: page('printer/label/goods/index') },
] satisfies RouteRecordRaw[]
