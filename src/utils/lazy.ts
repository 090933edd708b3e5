import { defineAsyncComponent, type Component } from 'vue'
import { wait } from './timing'
import { $toast } from './toast'

/** On a bad line the code is asked for until it comes: what is given up stays dead until the next start. */
export async function untilLoaded<T>(load: () => Promise<T>): Promise<T> {
  for (let isFirst = true; ; isFirst = false) {
    try {
      return await load()
    } catch {
      if (isFirst) $toast('网络开小差')
      await wait(5000)
    }
  }
}

/** Loads once for all who ask. What was lost is asked for again by the next. */
export function keepLoaded<T>(load: () => Promise<T>) {
  let loading: Promise<T> | undefined
  return () =>
    (loading ??= load().catch((error) => {
      loading = undefined
      throw error
    }))
}

/** A part that stays on its page, and whose code comes when it is first drawn. */
export const lazyPart = <T extends Component>(load: () => Promise<{ default: T }>) =>
  defineAsyncComponent(() => untilLoaded(load))
