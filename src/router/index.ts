import { watch } from 'vue'
import { createRouter, createWebHashHistory, type RouteLocationNormalized } from 'vue-router'
import Login from '@/pages/login/index.vue'
import { platform } from '@/platform'
import { eventBus } from '@/utils/eventBus'
import { changePage, hasLayers, leaveTop } from '@/utils/layers'
import { keepLoaded } from '@/utils/lazy'
import { scrollBack } from '@/utils/scrollBack'
import { service } from '@/utils/service'
import { $loading, $toast } from '@/utils/toast'
import { wait } from '@/utils/timing'

declare module 'vue-router' {
  interface RouteMeta {
    /** Asks for what the page shows first, when the client starts on it. */
    prepare?: (to: RouteLocationNormalized) => Promise<unknown>
    /** Stands where it was left also when it is opened anew. */
    keepAlive?: boolean
  }
}

/** Pages that open without a login. */
const openPaths = ['/login', '/login/forget', '/register', '/webview']

/** Milliseconds. */
const SOON = 150
const RETRY = 1000

// What the tab showed before the client is no page to go back to: pages are counted from here.
if (!window.history.state) window.history.replaceState({ back: null, position: 0 }, '')
const history = createWebHashHistory()
const { go } = history
let isOwnStep = false
history.go = (delta, triggerListeners) => {
  if (triggerListeners !== false) isOwnStep = true
  go(delta, triggerListeners)
}

/** Where pages stood when they were left, by their address. They scroll inside their frame, not the window. */
const offsets = new Map<string, number>()
function pageBody() {
  const main = [...document.querySelectorAll('.qvr-page > main')].at(-1)
  return main?.querySelector('.scroll-view') ?? main
}

/** Starts with the login page alone; the tables of all other pages load with the first of them. */
export const router = createRouter({
  history,
  routes: [
    { path: '/login', name: 'login', component: Login },
    { path: '/:rest(.*)*', name: 'boot', component: {} },
  ],
  scrollBehavior(to, _from, isReturn) {
    if (isReturn || to.meta.keepAlive) scrollBack(pageBody, offsets.get(to.fullPath) ?? 0)
  },
})

router.beforeResolve((_to, from) => void offsets.set(from.fullPath, pageBody()?.scrollTop ?? 0))
/** The last page that was asked for. */
let wanted: RouteLocationNormalized | undefined
router.onError((_error, to) => {
  // Nobody waits for it any more.
  if (to !== wanted) return
  $toast('页面加载失败，请重试')
  // At the start there is nothing yet that the user could tap again.
  setTimeout(() => {
    if (!router.currentRoute.value.matched.length) router.replace(to.fullPath).catch(() => {})
  }, RETRY)
})

const loadTables = keepLoaded(async () => {
  const tables = await import('./tables')
  router.removeRoute('boot')
  for (const record of tables.records) router.addRoute(record)
  return tables
})

if (service.isLogin()) loadTables().catch(() => {})

router.afterEach((to, from, failure) => {
  // Whoever stays waits for nothing else.
  if (to.fullPath === from.fullPath) wanted = to
  if (failure) return
  // A page takes its mask along: on a bad line it may wait for long.
  if (to.path !== from.path) $loading.close()
  // Two pages of the same path may stand one after the other.
  const key = `${window.history.state?.position} ${to.path}`
  changePage({ key, isBrowser: to.name === 'webview' })
})

platform.runtime.onBack(() => {
  if (leaveTop()) return true
  const { name, path } = router.currentRoute.value
  const isBrowser = name === 'webview'
  // Browsers pass over steps in which nobody has tapped: this one has led out of the browser page already.
  if (isBrowser && !history.location.startsWith(path)) return false
  eventBus.$emit('backbutton')
  // The browser page steps back inside the page that it shows.
  return isBrowser
})
watch(hasLayers, (isOpen) => platform.runtime.holdBack(isOpen ? router.back : undefined), { flush: 'sync' })

/** While a step back is on its way. */
let isReturn = false
// The phone's back key (here, the browser's) closes what is open; only then the page goes back.
let isBackKey = false
history.listen((_to, _from, { direction }) => {
  isReturn = direction === 'back'
  isBackKey = isReturn && !isOwnStep
  isOwnStep = false
})

router.beforeEach(async (to, from) => {
  wanted = to
  const pressed = isBackKey
  isBackKey = false
  if (pressed && platform.runtime.pressBack()) return false

  const isOpen = openPaths.includes(to.path)
  if (!isOpen && !service.isLogin()) return '/login'
  if (to.name === 'boot') {
    await loadTables()
    return { path: to.path, query: to.query, hash: to.hash }
  }
  if (!isOpen) {
    const { useInitStore } = await loadTables()
    // Without the start-up data the page opens all the same; the next one asks again.
    await useInitStore()
      .init()
      .catch(() => {})
    // At the start there is nothing to look at yet: the page comes with its first data, if they come soon.
    if (!from.matched.length) {
      const prepared = to.matched.map(({ meta }) => meta.prepare?.(to).catch(() => {}))
      await Promise.race([Promise.all(prepared), wait(SOON)])
    }
  }
})

// Whoever has signed up came from the login page, and has nothing to do there any more. Asked last: the step may be refused.
router.beforeResolve((to) => {
  if (isReturn && to.path === '/login' && service.isLogin()) return { path: '/', replace: true }
})
router.afterEach(() => void (isReturn = false))
