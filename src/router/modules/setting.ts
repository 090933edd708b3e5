/*
 * Binds the addresses under `/setting` to page files, as one flat list that `tables.ts` merges
 * with the other areas. Names must be unique across the whole client, and several here don't
 * follow their address: `/setting/base/form` is `scanBoxDetail`, for example. Navigation by name
 * therefore has to use the name exactly as it is written here.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

/**
 * Three addresses below `/setting/delivery/scan` end in `/index`, and that ending is part of the
 * route. `/setting/delivery/scan/boxBind` without it matches no record and falls through to
 * `/error/404`.
 */
export default [
  { path: '/setting/base', name: 'settingBase', component: page('setting/base/index') },
  { path: '/setting/base/scan', name: 'settingScan', component: page('setting/base/scan/index') },
  { path: '/setting/base/form', name: 'scanBoxDetail', component: page('setting/base/form/index') },
  { path: '/setting/base/addBox', name: 'addScanBox', component: page('setting/base/addBox/index') },
  {
    path: '/setting/base/orderStatus',
    name: 'changeStatus',
    component: page('setting/base/orderStatus/index'),
  },
  { path: '/setting/notify', name: 'settingNotify', component: page('setting/notify/index') },
  { path: '/setting/delivery', name: 'settingDelivery', component: page('setting/delivery/index') },
  {
    path: '/setting/delivery/auto',
    name: 'settingDeliveryAuto',
    component: page('setting/delivery/auto/index'),
  },
  {
    path: '/setting/delivery/other',
    name: 'settingDeliveryOther',
    component: page('setting/delivery/other/index'),
  },
  {
    path: '/setting/delivery/quick',
    name: 'settingDeliveryQuick',
    component: page('setting/delivery/quick/index'),
  },
  {
    path: '/setting/delivery/scan',
    name: 'settingDeliveryScan',
    component: page('setting/delivery/scan/index'),
  },
  {
    path: '/setting/delivery/scan/boxBind/index',
    name: 'scanBoxBind',
    component: page('setting/delivery/scan/boxBind/index'),
  },
  {
    path: '/setting/delivery/scan/networkInfo/index',
    name: 'scanNetworkInfo',
    component: page('setting/delivery/scan/networkInfo/index'),
  },
  {
    path: '/setting/delivery/scan/networkCode/index',
    name: 'scanNetworkCode',
    component: page('setting/delivery/scan/networkCode/index'),
  },
  {
    path: '/setting/logistic/default',
    name: 'settingLogisticDefault',
    component: page('setting/logistic/default/index'),
  },
] satisfies RouteRecordRaw[]
