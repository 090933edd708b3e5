import type { Component } from 'vue'
import type { ChainNeed } from './chainPage'

/** Every page but the order list, which comes with the first file. */
const pages = import.meta.glob<Component>([
  '../pages/**/*.vue',
  '!../pages/**/parts/**',
  '!../pages/order/index.vue',
])

export async function openPage(path: string, need?: ChainNeed) {
  const load = pages[`../pages/${path}.vue`] ?? (() => import('./NotHereYet.vue'))
  if (!need) return load()
  const [page, { chainPage }] = await Promise.all([load(), import('./chainPage')])
  return chainPage('default' in page ? (page.default as Component) : page, need)
}
