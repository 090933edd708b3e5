import { ref, shallowReactive, shallowRef } from 'vue'

export type ToastType = 'default' | 'fixed' | 'message' | 'warning'

export interface Toast {
  text: string
  type: ToastType
  onTap?: () => void
}

/** What the host in the root view draws. */
export const toast = shallowRef<Toast>()
export const isLoading = ref(false)
export const waitingTexts = shallowReactive(new Map<symbol, string>())

let timer: ReturnType<typeof setTimeout> | undefined
/** Something is done with ticked rows: the next toast tells how it went. */
let isAwaited = false
let outcome: Toast | undefined

function close() {
  clearTimeout(timer)
  toast.value = undefined
}

function show(text: string, type: ToastType | 'close' = 'default', duration = 1500, onTap?: () => void) {
  close()
  if (type === 'close') return
  toast.value = { text, type, onTap }
  if (isAwaited) outcome = toast.value
  isAwaited = false
  timer = setTimeout(close, duration)
}

/** A short plain text over everything; the next one takes its place. */
export const $toast = Object.assign(show, {
  /** Stays a minute, or until its close icon is tapped: for texts that wait for a tap. */
  fixed: (text: string, onTap?: () => void) => show(text, 'fixed', 60000, onTap),
  message: (text: string, onTap?: () => void) => show(text, 'message', 60000, onTap),
  close,
})

/**
 * For what is done with ticked rows. Whoever taps once more just after it finds their ticks gone: that hides no word of
 * how it went.
 */
export function needTicked(ticked: readonly unknown[], hint: string) {
  if (ticked.length) return void (isAwaited = true)
  if (!toast.value || toast.value !== outcome) $toast(hint)
  throw {}
}

/** One mask for all callers: the first `close` takes it away. */
export const $loading = {
  open: () => void (isLoading.value = true),
  close: () => void (isLoading.value = false),
}

/** Covers the screen until something is done or has failed. */
export async function underMask<T>(run: () => Promise<T>) {
  $loading.open()
  try {
    return await run()
  } finally {
    $loading.close()
  }
}

/** A text and a spinner over a mask, until its opener hides it. */
export function waitingToast(text: string) {
  const key = Symbol(text)
  waitingTexts.set(key, text)
  return { hide: () => void waitingTexts.delete(key) }
}
