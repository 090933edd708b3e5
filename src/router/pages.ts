import type { Component } from 'vue'
import type { ChainNeed } from './chainPage'
import { formPage } from './formPage'

/** What a page needs in order to open: a place in a chain, or the form behind it, by the name of that page. */
export type PageNeed = ChainNeed | FormNeed

const forms = ['goodsForm', 'updatePriceForm', 'stockOrderSubmit'] as const
type FormNeed = (typeof forms)[number]
const isForm = (need: PageNeed): need is FormNeed => forms.some((form) => form === need)

/** Every page but the order list, which comes with the first file. */
const pages = import.meta.glob<Component>([
  '../pages/**/*.vue',
  '!../pages/**/parts/**',
  '!../pages/order/index.vue',
])

const componentOf = (page: Component) => ('default' in page ? (page.default as Component) : page)

export async function openPage(path: string, need?: PageNeed) {
  const load = pages[`../pages/${path}.vue`] ?? (() => import('./NotHereYet.vue'))
  if (!need) return load()
  if (isForm(need)) return formPage(componentOf(await load()), need)
  const [page, { chainPage }] = await Promise.all([load(), import('./chainPage')])
  return chainPage(componentOf(page), need)
}
