import { computed, ref, shallowReactive, shallowRef } from 'vue'
import { onThisView } from './layers'

export type ToastType = 'default' | 'fixed' | 'message' | 'warning'

export interface Toast {
  text: string
  type: ToastType
  onTap?: () => void
}

/** The toast on show, as `src/components/hosts` draws it. */
export const toast = shallowRef<Toast>()
/** Whether `$loading` is open, and the running calls of `underMask`. */
const isOpen = ref(false)
const covering = shallowReactive(new Set<symbol>())
export const isLoading = computed(() => isOpen.value || covering.size > 0)
export const waitingTexts = shallowReactive(new Map<symbol, string>())
/** Whether the loading mask or a waiting text takes the taps. */
export const isCovered = computed(() => isLoading.value || waitingTexts.size > 0)

let timer: ReturnType<typeof setTimeout> | undefined
/** An action on ticked rows is running: the next toast is its result. */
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

/** Shows a short text above everything. The next one replaces it. */
export const $toast = Object.assign(show, {
  /** Stays for a minute, or until its close icon is tapped. For texts that the user may tap. */
  fixed: (text: string, onTap?: () => void) => show(text, 'fixed', 60000, onTap),
  message: (text: string, onTap?: () => void) => show(text, 'message', 60000, onTap),
  close,
})

/**
 * Checks that rows are ticked, and shows `hint` if not. After an action nothing is ticked any more: a second
 * tap on its button then must not replace the toast with the action's result.
 */
export function needTicked(ticked: readonly unknown[], hint: string) {
  if (ticked.length) return void (isAwaited = true)
  if (!toast.value || toast.value !== outcome) $toast(hint)
  throw {}
}

/** The loading mask. All callers share one: the first `close` removes it, except what `underMask` still covers. */
export const $loading = {
  open: () => void (isOpen.value = true),
  close: () => void (isOpen.value = false),
}

/** Uncovers the screen, whatever is still running: the user has left the page or popup that waited. */
export function endLoading() {
  $loading.close()
  covering.clear()
  waitingTexts.clear()
}

/** Covers the screen with the loading mask until `run` has succeeded or failed. Questions lie above it. */
export async function underMask<T>(run: () => Promise<T>) {
  const key = Symbol()
  covering.add(key)
  // On iPhones a button doesn't take the focus from a text field, and the user could go on typing.
  document.querySelector<HTMLElement>(':is(input, textarea, [contenteditable]):focus')?.blur()
  try {
    return await run()
  } finally {
    covering.delete(key)
  }
}

/**
 * An `underMask` for a task of several requests: it covers only while the page and popup stay open on which the task
 * has begun. The buttons of `useSubmit` have one.
 */
export function ownMask() {
  const isHere = onThisView()
  return <T>(run: () => Promise<T>) => (isHere() ? underMask(run) : run())
}

/** Shows a text and a spinner over a mask, until the caller hides it. */
export function waitingToast(text: string) {
  const key = Symbol(text)
  waitingTexts.set(key, text)
  return { hide: () => void waitingTexts.delete(key) }
}
