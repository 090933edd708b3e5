import type { Component } from 'vue'
import { keepLoaded } from '@/utils/lazy'
import type { ChainNeed } from './chainPage'
import { formPage } from './formPage'

/** What a page needs in order to open: a place in a chain, or the form behind it, by the name of that page. */
export type PageNeed = ChainNeed | FormNeed

const forms = ['goodsForm', 'updatePriceForm', 'stockOrderSubmit'] as const
type FormNeed = (typeof forms)[number]
const isForm = (need: PageNeed): need is FormNeed => forms.some((form) => form === need)

/** Every page but the order list, which comes with the first file, and those of the large areas. */
const pages = import.meta.glob<Component>([
  '../pages/**/*.vue',
  '!../pages/{goods,stock}/**',
  '!../pages/**/parts/**',
  '!../pages/order/index.vue',
])

/** The list above comes before the first page. What few open all day has one of its own, before anybody waits for it. */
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
