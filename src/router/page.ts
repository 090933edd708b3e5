import type { Component } from 'vue'

type PageLoader = () => Promise<Component>

const pages = import.meta.glob<Component>([
  '../pages/**/*.vue',
  '!../pages/**/parts/**',
  '!../pages/order/index.vue',
])

/** The page in this file of `src/pages`, loaded when its route is first entered. */
export const page = (path: string): PageLoader =>
  pages[`../pages/${path}.vue`] ?? (() => import('./NotHereYet.vue'))
