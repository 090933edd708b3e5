/*
 * Routes for signing up and for the steps that set up shop, channel and logistics.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

/**
 * `openPaths` holds `/register` and is compared with the whole path, so the three pages below it
 * still require a login.
 */
export default [
  { path: '/register', name: 'register', component: page('register/index') },
  { path: '/register/shop', name: 'registerShop', component: page('register/shop/index') },
  { path: '/register/channel', name: 'registerChannel', component: page('register/channel/index') },
  { path: '/register/logistic', name: 'registerLogistic', component: page('register/logistic/index') },
] satisfies RouteRecordRaw[]
