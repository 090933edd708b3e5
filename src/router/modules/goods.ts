/*
 * Routes of the goods area, from catalogue, goods form and batch jobs to print zones and a chain's
 * price control. The records are flat, so `/goods/list/merge` is a page of its own and not part of
 * `/goods/list`. A navigation passes the router's sign-in guard first and then, for the list,
 * `guideSeen`. The second argument of `page` is either a right from `ChainNeed` (`isSuper`,
 * `seesIncome`) or the name of the form behind the page (`goodsForm`, `updatePriceForm`), the two
 * kinds of value that `chainPage` and `formPage` work with.
 */
import type { RouteRecordRaw } from 'vue-router'
import { guideSeen } from '../checks'
import { page } from '../page'

/**
 * `guideSeen` takes effect only with `meta.isAuth`: without it the guard lets everyone pass. While
 * the stored `goodsCache` has no `guide`, `/goods/list` leads to `/goods/guide`, which has no such
 * guard because it would redirect to itself. A form's name must match the one in the keep-alive
 * list, which can differ from the route's: `/batch/updatePrice/form` is the route `batchForm`, yet
 * its selectors ask for `updatePriceForm`. With a wrong name, `formPage` finds no form and goes
 * back. For `seesIncome`, a missing `query_order_fee` counts as 1 and passes, whereas "0" is
 * refused. `keepAlive` restores the grouping page's scroll position on every opening.
 */
export default [
  // Goods catalogue, online goods and the stores' accounts (商户对账)
  {
    path: '/goods/list',
    name: 'goodsList',
    component: page('goods/goods/list/index'),
    meta: { isAuth: true },
    beforeEnter: guideSeen('goodsCache', '/goods/guide'),
  },
  { path: '/goods/search', name: 'goodsSearch', component: page('goods/goods/search/index') },
  { path: '/goods/list/merge', name: 'goodsListMerge', component: page('goods/goods/list/merge') },
  { path: '/goods/list/multi', name: 'goodsListMulti', component: page('goods/goods/list/multi') },
  { path: '/goods/onlineGoods', name: 'goodsOnlineGoods', component: page('goods/goods/onlineGoods/index') },
  {
    path: '/goods/onlineGoods/onlineSearch',
    name: 'onlineSearch',
    component: page('goods/goods/onlineGoods/search'),
  },
  { path: '/Finance', name: 'Finance', component: page('goods/goods/list/Finance', 'seesIncome') },
  { path: '/balance', name: 'balance', component: page('goods/goods/list/balance', 'seesIncome') },
  {
    path: '/billDetails',
    name: 'billDetails',
    component: page('goods/goods/list/billDetails', 'seesIncome'),
  },
  // Goods form and SKUs
  { path: '/goods/form', name: 'goodsForm', component: page('goods/goods/form/index') },
  { path: '/goods/form/sku', name: 'goodsFormSku', component: page('goods/goods/form/sku', 'goodsForm') },
  { path: '/goods/form/type', name: 'levelOne', component: page('goods/goods/form/type/one', 'goodsForm') },
  {
    path: '/goods/property',
    name: 'goodsProperty',
    component: page('goods/goods/form/property', 'goodsForm'),
  },
  {
    path: '/goods/saleProperty',
    name: 'goodsSaleProperty',
    component: page('goods/goods/form/saleProperty', 'goodsForm'),
  },
  { path: '/goods/form/time', name: 'timeForm', component: page('goods/goods/form/time', 'goodsForm') },
  {
    path: '/goods/content',
    name: 'goodsContent',
    component: page('goods/goods/form/components/ContentBox', 'goodsForm'),
  },
  // Goods creation, batch jobs, categories and shop groups
  { path: '/goods/guide', name: 'goodsGuide', component: page('goods/goods/guide/index') },
  { path: '/goods/guide/stepOne', name: 'stepOne', component: page('goods/goods/guide/stepone') },
  { path: '/goods/guide/loading', name: 'importLoading', component: page('goods/goods/guide/loading') },
  { path: '/goods/list/import', name: 'import', component: page('goods/goods/list/import') },
  { path: '/goods/shopsearch', name: 'goodsShopindex', component: page('goods/goods/search/shopindex') },
  { path: '/goods/standardShop', name: 'standardShop', component: page('goods/goods/list/standardShop') },
  { path: '/goods/copyBuild', name: 'copyBuild', component: page('goods/goods/list/copyBuild') },
  { path: '/goods/batch', name: 'goodsBatch', component: page('goods/goods/batch/index') },
  {
    path: '/batch/updatePrice/form',
    name: 'batchForm',
    component: page('goods/goods/batch/updatePrice/form'),
  },
  {
    path: '/batch/updatePrice/goodsSelector',
    name: 'goodsSelector',
    component: page('goods/goods/batch/updatePrice/goodsSelector', 'updatePriceForm'),
  },
  {
    path: '/batch/updatePrice/ShopsSelector',
    name: 'ShopsSelector',
    component: page('goods/goods/batch/updatePrice/ShopsSelector', 'updatePriceForm'),
  },
  { path: '/batch/sync/goods', name: 'syncGood', component: page('goods/goods/batch/sync/syncGood') },
  { path: '/batch/sync/shop', name: 'syncShop', component: page('goods/goods/batch/sync/syncShop') },
  { path: '/goods/task', name: 'goodsTask', component: page('goods/goods/task/index') },
  { path: '/goods/category', name: 'goodsCategory', component: page('goods/goods/category/index') },
  {
    path: '/goods/grouping',
    name: 'goodsGrouping',
    component: page('goods/goods/grouping/index'),
    meta: { keepAlive: true },
  },
  { path: '/goods/addGroup', name: 'goodsaddGroup', component: page('goods/goods/grouping/addGroup') },
  // Print zones (分区打印) and print plans (打印方案): which goods are printed together
  { path: '/goods/group', name: 'goodsGroup', component: page('goods/group/index') },
  { path: '/goods/group/search', name: 'goodsGroupSearch', component: page('goods/group/search/index') },
  { path: '/goods/group/map', name: 'goodsGroupMap', component: page('goods/group/map/index') },
  { path: '/goods/plan', name: 'goodsPlan', component: page('goods/plan/index') },
  { path: '/goods/plan/search', name: 'goodsPlanSearch', component: page('goods/plan/search/index') },
  { path: '/goods/plan/map', name: 'goodsPlanMap', component: page('goods/plan/map/index') },
  { path: '/goods/plan/form', name: 'goodsPlanForm', component: page('goods/plan/form/index') },
  // How a chain's head office controls prices and goods of its stores
  { path: '/goods/storeGoods', name: 'storeGoods', component: page('goods/storeGoods/index', 'isSuper') },
  {
    path: '/goods/storeGoods/multi',
    name: 'goodsMulti',
    component: page('goods/storeGoods/multi', 'isSuper'),
  },
  { path: '/goods/auditing', name: 'goodsAuditing', component: page('goods/Auditing/index', 'isSuper') },
  { path: '/goods/strategy', name: 'goodsStrategy', component: page('goods/strategy/index', 'isSuper') },
  {
    path: '/goods/strategy/edit',
    name: 'goodsStrategyEdit',
    component: page('goods/strategy/edit', 'isSuper'),
  },
  { path: '/goods/fixed', name: 'goodsFixed', component: page('goods/fixed/index', 'isSuper') },
  { path: '/goods/fixed/edit', name: 'goodsFixedEdit', component: page('goods/fixed/edit', 'isSuper') },
] satisfies RouteRecordRaw[]
