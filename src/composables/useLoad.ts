import { shallowReactive, watch } from 'vue'
import { showFailure } from '@/api'

/** What is there by then, in milliseconds, needs no sign that it is coming. */
const SOON = 200

export interface Load<T> {
  /** Followed only as a whole: a form fills a record of its own from it. */
  data?: T
  isFailed: boolean
  /** Nobody should wonder what the page waits for. */
  isLate: boolean
  /** Asks again; what is on show stays meanwhile. */
  load(): Promise<void>
}

/** What is asked for only once its `load` is called. */
export function makeLoad<T>(ask: () => Promise<T>): Load<T> {
  let newest = 0
  const state = shallowReactive<Load<T>>({
    data: undefined,
    isFailed: false,
    isLate: false,
    async load() {
      const request = ++newest
      const isOvertaken = () => request !== newest
      state.isFailed = false
      const timer = setTimeout(() => (state.isLate = !isOvertaken()), SOON)
      try {
        const data = await ask()
        if (!isOvertaken()) state.data = data
      } catch (error) {
        if (isOvertaken()) return
        state.isFailed = true
        showFailure(error)
      } finally {
        clearTimeout(timer)
        if (!isOvertaken()) state.isLate = false
      }
    },
  })
  return state
}

/**
 * What a page asks the service for when it opens, and anew when `of`, such as the id that it was given, changes. The
 * page shows it inside `<Loaded :from>`, which also says that it is coming, or has failed.
 */
export function useLoad<T>(ask: () => Promise<T>, of: () => unknown = () => {}): Load<T> {
  const state = makeLoad(ask)
  watch(of, () => {
    state.data = undefined
    void state.load()
  })
  void state.load()
  return state
}
