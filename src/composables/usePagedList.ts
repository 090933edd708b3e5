import {
  computed,
  getCurrentInstance,
  getCurrentScope,
  onActivated,
  onDeactivated,
  ref,
  toRaw,
  type Ref,
} from 'vue'
import { showFailure } from '@/api'
import { $loading } from '@/utils/toast'

export interface Page<T> {
  rows: T[]
  /** True: no page follows. */
  isLast: boolean
}

/**
 * A `join` for lists that get new rows between two loads: these push rows that are already shown to the next page, and
 * no row may be added twice.
 */
export function joinNew<Row extends { id?: unknown }>(known: Row[], added: Row[]) {
  const ids = new Set(known.map(({ id }) => id))
  return [...known, ...added.filter(({ id }) => !ids.has(id))]
}

interface Options<Rows> {
  /** True: no mask while a next page is loading, so that the user can scroll on. */
  isFree?: boolean
  /** True: after each page the next one is loaded at once, until the last. */
  isWhole?: boolean
  /** Adds the rows of a next page; by default at the end. */
  join?: (known: Rows, added: Rows) => Rows
}

/**
 * Loads the rows of a list page by page, under the loading mask. Failures are toasted and leave the rows as
 * they are. `reload`, `restart`, `next` and `renew` return the page that was loaded last.
 */
export function usePagedList<P extends Page<unknown>>(
  getPage: (page: number) => Promise<P>,
  { isFree = false, isWhole = false, join = (known, added) => [...known, ...added] }: Options<P['rows']> = {},
) {
  const rows = ref([]) as unknown as Ref<P['rows']>
  /** The last page has been loaded, so pulling up does nothing. */
  const isEnded = ref(false)
  /** The service has replied that there are no rows. */
  const isEmpty = ref(false)
  /** A reply or a failure has arrived. */
  const isAnswered = ref(false)
  /** There are no rows to show, because loading has failed. */
  const isFailed = computed(() => isAnswered.value && !isEmpty.value && !rows.value.length)

  /** Number of the last loaded page. */
  let page = 0
  let newest = 0
  let renewal = 0
  let isBusy = false
  const scope = getCurrentScope()
  /** The list's page waits behind another one, which the list must not cover. */
  let isBehind = false
  if (getCurrentInstance()) {
    onActivated(() => void (isBehind = false))
    onDeactivated(() => void (isBehind = true))
  }

  /** Replaces all rows. Also for callers that remove some. */
  function setRows(next: P['rows']) {
    rows.value = next
    isEmpty.value = !next.length
  }

  async function load() {
    // Its page has been closed: who has sent something there asks for the list again.
    if (scope?.active === false) return
    const added = await loadPage()
    if (added) goOn()
    return added
  }

  /** A list with `isWhole` loads its next page without being pulled. */
  function goOn() {
    if (isWhole) void next()
  }

  async function loadPage(): Promise<P | undefined> {
    const request = ++newest
    isBusy = true
    const isCovered = !isBehind && (!page || !isFree)
    if (isCovered) $loading.open()
    try {
      const added = await getPage(page + 1)
      if (request !== newest) return
      setRows(page ? join(toRaw(rows.value), added.rows) : added.rows)
      page++
      isEnded.value = added.isLast
      return added
    } catch (error) {
      if (request === newest) showFailure(error)
    } finally {
      if (request === newest) {
        isBusy = false
        isAnswered.value = true
        if (isCovered) $loading.close()
      }
    }
  }

  /**
   * Loads the first page, even while another page is loading. If this fails, the old rows stay, and `next`
   * tries the first page again.
   */
  function reload() {
    page = 0
    return load()
  }

  /** Empties the list for a new search or filter. Replies to earlier requests no longer count. */
  function clear() {
    newest++
    page = 0
    if (isBusy) $loading.close()
    isBusy = false
    rows.value = []
    isEmpty.value = isAnswered.value = false
  }

  /** Empties the list and loads it for a new search or filter. */
  function restart() {
    clear()
    return reload()
  }

  /** Loads the next page, unless a page is already loading. */
  async function next() {
    if (!isBusy && !isEnded.value) return load()
  }

  /**
   * Loads all pages of the list again without a mask, because their content has changed. The old rows stay
   * until all pages have arrived, or if one fails.
   */
  async function renew(): Promise<P | undefined> {
    if (!page) return reload()
    const [request, count, own] = [newest, page, ++renewal]
    try {
      const pages = await Promise.all(Array.from({ length: count }, (_, at) => getPage(at + 1)))
      // A later call of `renew` gets newer data.
      if (own !== renewal) return
      // Meanwhile the list has been reloaded, or has got another page.
      if (request !== newest || count !== page) return renew()
      const last = pages.at(-1)!
      setRows(pages.map((each) => each.rows).reduce((known, added) => join(known, added)))
      isEnded.value = last.isLast
      goOn()
      return last
    } catch (error) {
      showFailure(error)
    }
  }

  return { rows, isEnded, isEmpty, isAnswered, isFailed, setRows, clear, reload, restart, next, renew }
}
