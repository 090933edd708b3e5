import type { Component } from 'vue'
import { keepLoaded } from '@/utils/lazy'
import type { ChainNeed } from './chainPage'
import { formPage } from './formPage'

/** What a page needs in order to open: a role in a chain, or a form behind it (the name of that form's page). */
export type PageNeed = ChainNeed | FormNeed

const forms = ['goodsForm', 'updatePriceForm', 'stockOrderSubmit'] as const
type FormNeed = (typeof forms)[number]
const isForm = (need: PageNeed): need is FormNeed => forms.some((form) => form === need)

/** All pages except the order list, which is in the client's first file, and the large areas goods and stock. */
const pages = import.meta.glob<Component>([
  '../pages/**/*.vue',
  '!../pages/{goods,stock}/**',
  '!../pages/**/parts/**',
  '!../pages/order/index.vue',
])

/**
 * The pages of goods and stock are in a list of their own, because few users open them every day. It loads a
 * few seconds after the start, before anybody has to wait for it.
 */
const loadMore = keepLoaded(() => import('./morePages'))
const QUIET = 5000
setTimeout(() => loadMore().catch(() => {}), QUIET)

async function loadPage(path: string) {
  const file = `../pages/${path}.vue`
  const load = pages[file] ?? (await loadMore()).pages[file]
  return load()
}

const componentOf = (page: Component) => ('default' in page ? (page.default as Component) : page)

export async function openPage(path: string, need?: PageNeed) {
  if (!need) return loadPage(path)
  if (isForm(need)) return formPage(componentOf(await loadPage(path)), need)
  const [page, { chainPage }] = await Promise.all([loadPage(path), import('./chainPage')])
  return chainPage(componentOf(page), need)
}
