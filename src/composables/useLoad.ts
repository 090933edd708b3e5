import { shallowReactive, watch } from 'vue'
import { showFailure } from '@/api'

/** Milliseconds after which a load shows a spinner. Faster loads need none. */
const SOON = 200

export interface Load<T> {
  /** Vue doesn't notice changes inside the data, so forms copy them into a record of their own. */
  data?: T
  isFailed: boolean
  /** True if loading takes noticeably long: time to show a spinner. */
  isLate: boolean
  /** Loads again. The current data stays visible until the new data arrives. */
  load(): Promise<void>
}

/** Like `useLoad`, but nothing is loaded until `load` is called. */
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
 * Loads what a page needs when it opens, and again when `of` changes, such as the id that the page was given.
 * The page shows the result inside `<Loaded :from>`, which also shows a spinner or a failure.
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
