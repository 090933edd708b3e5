import { defineAsyncComponent, type Component } from 'vue'
import { wait } from './timing'
import { $toast } from './toast'

/**
 * Loads code, and on a bad line retries until it succeeds: a part that was given up would be missing until
 * the next start.
 */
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

/** Loads something once for all callers. After a failure the next call tries again. */
export function keepLoaded<T>(load: () => Promise<T>) {
  let loading: Promise<T> | undefined
  return () =>
    (loading ??= load().catch((error) => {
      loading = undefined
      throw error
    }))
}

/** For a part of a page: its code is loaded when it is first drawn, and again until that succeeds. */
export const lazyPart = <T extends Component>(load: () => Promise<{ default: T }>) =>
  defineAsyncComponent(() => untilLoaded(load))
