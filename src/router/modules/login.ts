/*
 * Routes for signing in and for a forgotten password.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

/**
 * Both paths also stand in the router's `openPaths`. If `/login` were renamed only here,
 * signed-out users would still be sent to the old path. Adding a route named `login` replaces the
 * one of that name with which the router starts.
 */
export default [
  { path: '/login', name: 'login', component: page('login/index') },
  { path: '/login/forget', name: 'forget', component: page('login/forget') },
] satisfies RouteRecordRaw[]
