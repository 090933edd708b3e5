import { computed, getCurrentScope, ref, toRaw, type Ref } from 'vue'
import { showFailure } from '@/api'
import { $loading } from '@/utils/toast'

export interface Page<T> {
  rows: T[]
  /** No page follows. */
  isLast: boolean
}

/** A `join` for lists that others add to: what they push from one page onto the next doesn't come twice. */
export function joinNew<Row extends { id: unknown }>(known: Row[], added: Row[]) {
  const ids = new Set(known.map(({ id }) => id))
  return [...known, ...added.filter(({ id }) => !ids.has(id))]
}

interface Options<Rows> {
  /** The user scrolls on while a next page is coming. */
  isFree?: boolean
  /** Each page has the next one asked for at once, until the last. */
  isWhole?: boolean
  /** Where the rows of a next page go; by default to the end. */
  join?: (known: Rows, added: Rows) => Rows
}

/**
 * The rows of a list that comes page by page, under the loading mask. Failures are toasted and leave the
 * rows as they are. `reload`, `restart`, `next` and `renew` give the page that came last.
 */
export function usePagedList<P extends Page<unknown>>(
  getPage: (page: number) => Promise<P>,
  { isFree = false, isWhole = false, join = (known, added) => [...known, ...added] }: Options<P['rows']> = {},
) {
  const rows = ref([]) as unknown as Ref<P['rows']>
  /** The last page has come: nothing to pull up. */
  const isEnded = ref(false)
  /** The service has answered that there are no rows. */
  const isEmpty = ref(false)
  /** A reply or a failure has come. */
  const isAnswered = ref(false)
  /** There is nothing to show, and not because the service has said so. */
  const isFailed = computed(() => isAnswered.value && !isEmpty.value && !rows.value.length)

  /** The last page that came. */
  let page = 0
  let newest = 0
  let renewal = 0
  let isBusy = false
  const scope = getCurrentScope()

  /** Also for whoever takes some out. */
  function setRows(next: P['rows']) {
    rows.value = next
    isEmpty.value = !next.length
  }

  async function load() {
    const added = await loadPage()
    if (added) goOn()
    return added
  }

  /** Nobody has to pull up the rest of a whole list. */
  function goOn() {
    if (isWhole && scope?.active !== false) void next()
  }

  async function loadPage(): Promise<P | undefined> {
    const request = ++newest
    isBusy = true
    const isCovered = !page || !isFree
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
   * Asks for the first page, whatever is under way. If that fails the rows of the former question stay,
   * and the next page is again the first of the new one.
   */
  function reload() {
    page = 0
    return load()
  }

  /** There is another question: nothing that is here, or on its way, answers it. */
  function clear() {
    newest++
    page = 0
    if (isBusy) $loading.close()
    isBusy = false
    rows.value = []
    isEmpty.value = isAnswered.value = false
  }

  /** Asks another question. */
  function restart() {
    clear()
    return reload()
  }

  /** Asks for the page after the last that came, unless one is under way. */
  async function next() {
    if (!isBusy && !isEnded.value) return load()
  }

  /**
   * Reads the pages on show once more, under no mask: what they tell has changed. The rows stay until all have come,
   * and after a failure.
   */
  async function renew(): Promise<P | undefined> {
    if (!page) return reload()
    const [request, count, own] = [newest, page, ++renewal]
    try {
      const pages = await Promise.all(Array.from({ length: count }, (_, at) => getPage(at + 1)))
      // One that began later knows more.
      if (own !== renewal) return
      // Another question, or a further page, has come in between.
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
