/*
 * Binds the addresses under `/rider` to page files. `page` hands the router a loader, so a page's
 * own file is fetched when its route is entered, not when this table is read. The array is the
 * default export because `tables.ts` collects that export from the modules and merges the lists
 * into `records`.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

/**
 * The list is flat: `/rider/monitor/detail` is no child of `/rider/monitor`, so it replaces that
 * page instead of appearing inside it. `riderLevel` and `riderRulesLevelList` open the same file
 * from two addresses, whereas `riderPrice` and `riderRulesPriceList` open different ones.
 */
export default [
  { path: '/rider', name: 'rider', component: page('rider/index') },
  { path: '/rider/rider', name: 'riderRider', component: page('rider/rider/index') },
  { path: '/rider/report', name: 'riderReport', component: page('rider/report/index') },
  { path: '/rider/monitor', name: 'riderMonitor', component: page('rider/monitor/index') },
  { path: '/rider/monitor/detail', name: 'riderMonitorDetail', component: page('rider/monitor/detail') },
  { path: '/rider/balance', name: 'riderBalance', component: page('rider/balance/index') },
  { path: '/rider/cash', name: 'riderCash', component: page('rider/cash/index') },
  { path: '/rider/level', name: 'riderLevel', component: page('rider/rules/level/list/index') },
  {
    path: '/rider/rules/level/list',
    name: 'riderRulesLevelList',
    component: page('rider/rules/level/list/index'),
  },
  {
    path: '/rider/rules/level/form',
    name: 'riderRulesLevelForm',
    component: page('rider/rules/level/form/index'),
  },
  { path: '/rider/price_rule', name: 'riderPrice', component: page('rider/rules/price/index') },
  {
    path: '/rider/rules/price/list',
    name: 'riderRulesPriceList',
    component: page('rider/rules/price/list/index'),
  },
  {
    path: '/rider/rules/price/form',
    name: 'riderRulesPriceForm',
    component: page('rider/rules/price/form/index'),
  },
] satisfies RouteRecordRaw[]
