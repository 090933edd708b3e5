import { onScopeDispose, readonly, ref } from 'vue'

const now = ref(Date.now())
let users = 0
let timer: ReturnType<typeof setInterval> | undefined

const tick = () => void (now.value = Date.now())

/**
 * The phone's clock for everything on screen that shows a running time: one timer serves all. It ticks
 * more often than once a second, so that no counter skips or holds a second.
 */
export function useNow() {
  tick()
  if (!users++) timer = setInterval(tick, 250)
  onScopeDispose(() => {
    if (!--users) clearInterval(timer)
  })
  return readonly(now)
}
