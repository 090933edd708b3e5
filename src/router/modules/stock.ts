/*
 * Binds the addresses under `/stock` to page files, partly nested and partly flat. The children of
 * `stock` are shown inside its component, while the records after it stand alone, although their
 * addresses begin with `/stock` too. The files belong to the second page list, so `loadPage`
 * doesn't find them in its own list and awaits `morePages` before it can open one.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

/**
 * `/stock` itself only leads on: the redirect goes to `stockIndex`, which then matches both
 * records, parent first. Children carry absolute paths, so their addresses don't depend on the
 * parent's. The two similar file names differ: the parent is `stock/index.vue`, its first child
 * `stock/index/index.vue`. `stockSelectGoods` passes `stockOrderSubmit` as its need, so `openPage`
 * wraps that page with `formPage` instead of returning it directly. An address doesn't always
 * mirror its folder: `/stock/location/relation_form` opens a file under `stock/relativegoods`.
 */
export default [
  {
    path: '/stock',
    name: 'stock',
    component: page('stock/index'),
    redirect: { name: 'stockIndex' },
    children: [
      { path: '/stock/index', name: 'stockIndex', component: page('stock/index/index') },
      { path: '/stock/index/flow', name: 'stockFlow', component: page('stock/index/flow') },
      { path: '/stock/index/search', name: 'stockSearch', component: page('stock/index/search') },
      { path: '/stock/order', name: 'stockOrder', component: page('stock/order/index') },
      {
        path: '/stock/order/ordersubmit',
        name: 'stockOrderSubmit',
        component: page('stock/order/ordersubmit/index'),
      },
      {
        path: '/stock/order/selectgoods',
        name: 'stockSelectGoods',
        component: page('stock/order/ordersubmit/selectGoods', 'stockOrderSubmit'),
      },
      {
        path: '/stock/order/editgoods',
        name: 'stockEditGoods',
        component: page('stock/order/ordersubmit/editgoods'),
      },
      {
        path: '/stock/order/buyrestock',
        name: 'stockBuyRestock',
        component: page('stock/order/restock/index'),
      },
      {
        path: '/stock/order/buypredict',
        name: 'stockBuyPredict',
        component: page('stock/order/predict/index'),
      },
      { path: '/stock/order/copyorder', name: 'copyOrder', component: page('stock/order/copy/index') },
      { path: '/stock/report', name: 'stockReport', component: page('stock/report/index') },
      { path: '/stock/report/detail', name: 'reportDetail', component: page('stock/report/detail') },
      { path: '/stock/setting', name: 'stockSetting', component: page('stock/setting/index') },
      { path: '/stock/setting/detail', name: 'stockSettingDetail', component: page('stock/setting/detail') },
      { path: '/stock/order/detail', name: 'stockOrderDetail', component: page('stock/order/detail') },
    ],
  },
  { path: '/stock/searchlist', name: 'stockSearchlist', component: page('stock/searchList/index') },
  {
    path: '/stock/warehouse/list',
    name: 'stockWarehouseList',
    component: page('stock/warehouse/list/index'),
  },
  {
    path: '/stock/warehouse/form',
    name: 'stockWarehouseForm',
    component: page('stock/warehouse/form/index'),
  },
  { path: '/stock/location/list', name: 'stockLocationList', component: page('stock/location/list/index') },
  { path: '/stock/location/form', name: 'stockLocationForm', component: page('stock/location/form/index') },
  { path: '/stock/relative/goods', name: 'stockRelativeGoods', component: page('stock/relativegoods/index') },
  {
    path: '/stock/location/relation_form',
    name: 'stockObjectRelationForm',
    component: page('stock/relativegoods/form/index'),
  },
  {
    path: '/stock/object_relation',
    name: 'stockObjectRelation',
    component: page('stock/objectRelation/index'),
  },
  { path: '/stock/item_category', name: 'stockItemCategory', component: page('stock/ItemCategory/index') },
  { path: '/stock/substance/form', name: 'stockSubstanceFrm', component: page('stock/substance/form/index') },
  { path: '/stock/supplier/list', name: 'stockSupplierList', component: page('stock/supplier/list/index') },
  { path: '/stock/supplier/form', name: 'stockSupplierForm', component: page('stock/supplier/form/index') },
] satisfies RouteRecordRaw[]
