import { watch } from 'vue'
import { createRouter, createWebHashHistory, type RouteLocationNormalized } from 'vue-router'
import Login from '@/pages/login/index.vue'
import { platform } from '@/platform'
import { eventBus } from '@/utils/eventBus'
import { changePage, hasLayers, leaveTop, onThisPage } from '@/utils/layers'
import { keepLoaded } from '@/utils/lazy'
import { scrollBack } from '@/utils/scrollBack'
import { service } from '@/utils/service'
import { $toast, endLoading } from '@/utils/toast'
import { wait } from '@/utils/timing'
import { noteWay } from './way'

declare module 'vue-router' {
  interface RouteMeta {
    /** Requests the page's first data if the client starts on this page. */
    prepare?: (to: RouteLocationNormalized) => Promise<unknown>
    /** Keeps its scroll position even when it is opened anew, not only on a step back. */
    keepAlive?: boolean
  }
}

/** Pages that open without a login. */
const openPaths = ['/login', '/login/forget', '/register', '/webview']

/** Milliseconds: how long the first page waits for its data, and the pause before a failed page is loaded again. */
const SOON = 150
const RETRY = 1000

// Pages are counted from the client's first one: whatever the tab showed before is not a page to go back to.
if (!window.history.state) window.history.replaceState({ back: null, position: 0 }, '')
const history = createWebHashHistory()
noteWay(history)
const { go } = history
let isOwnStep = false
let steppedAt = 0
history.go = (delta, triggerListeners) => {
  if (triggerListeners !== false) {
    // An answer may end the page just as the user taps "返回". The browser takes a moment for a step, and would add the
    // second one. A step that leads nowhere never ends.
    if (isOwnStep && Date.now() - steppedAt < 1000) return
    isOwnStep = true
    steppedAt = Date.now()
  }
  go(delta, triggerListeners)
}

/** Scroll positions of the pages that were left, by address. A page scrolls inside its frame, not the window. */
const offsets = new Map<string, number>()
function pageBody() {
  const main = [...document.querySelectorAll('.qvr-page > main')].at(-1)
  return main?.querySelector('.scroll-view') ?? main
}

/** Starts with the login page only. The route tables of all other pages load with the first of those pages. */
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
/** The page that was requested last. */
let wanted: RouteLocationNormalized | undefined
router.onError((_error, to) => {
  // The user has gone to another page meanwhile: no message.
  if (to !== wanted) return
  $toast('页面加载失败，请重试')
  // At the client's start the screen is still empty, so the user can't tap again: retry automatically.
  setTimeout(() => {
    if (!router.currentRoute.value.matched.length) router.replace(to.fullPath).catch(() => {})
  }, RETRY)
})

const loadTables = keepLoaded(async () => {
  const tables = await import('./tables')
  tables.addHome(router)
  return tables
})

if (service.isLogin()) loadTables().catch(() => {})

router.afterEach((to, from, failure) => {
  // The user stays on the page: a failure to load another one needs no message any more.
  if (to.fullPath === from.fullPath) wanted = to
  if (failure) return
  // The key tells when another page opens, which closes what lay over the former one. The history's entry is part of it,
  // because the same path can be opened twice in a row, and so is the customer, because one chat can replace another.
  const key = `${window.history.state?.visit} ${to.path} ${to.query.user_id}`
  const isSamePage = onThisPage()
  changePage({ key, isBrowser: to.name === 'webview' })
  // The loading mask closes with its page: on a bad line its request may take long.
  if (!isSamePage()) endLoading()
})

platform.runtime.onBack(() => {
  if (leaveTop()) return true
  const { name, path } = router.currentRoute.value
  const isBrowser = name === 'webview'
  // Browsers skip history entries in which the user tapped nothing. So this step may have left the browser
  // page (`/webview`) already.
  if (isBrowser && !history.location.startsWith(path)) return false
  eventBus.$emit('backbutton')
  // The browser page goes back inside the web page that it shows.
  return isBrowser
})
watch(hasLayers, (isOpen) => platform.runtime.holdBack(isOpen ? router.back : undefined), { flush: 'sync' })

/** True while a step back is under way. */
let isReturn = false
// The phone's back key, in a browser its back button, first closes what is open over a page. Only with
// nothing open the page goes back.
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
    const { addPages } = await loadTables()
    if (to.path !== '/') addPages(router)
    return { path: to.path, query: to.query, hash: to.hash }
  }
  if (!isOpen) {
    const { useInitStore } = await loadTables()
    // If the start-up data fail to load, the page opens all the same, and the next page requests them again.
    await useInitStore()
      .init()
      .catch(() => {})
    // The screen is still empty at the client's start: wait up to `SOON` for the page's first data.
    if (!from.matched.length) {
      const prepared = to.matched.map(({ meta }) => meta.prepare?.(to).catch(() => {}))
      await Promise.race([Promise.all(prepared), wait(SOON)])
    }
  }
})

// After signing up, a step back would lead to the login page: go to the order list instead. This is checked in the last
// guard, because `beforeEach` may refuse the step.
router.beforeResolve((to) => {
  if (isReturn && to.path === '/login' && service.isLogin()) return { path: '/', replace: true }
})
router.afterEach(() => void (isReturn = false))
