import { createRouter, createWebHashHistory } from 'vue-router'
import Login from '@/pages/login/index.vue'
import { platform } from '@/platform'
import { service } from '@/utils/service'

declare module 'vue-router' {
  interface RouteMeta {
    prepare?: () => Promise<unknown>
  }
}

/** Pages that open without a login. */
const openPaths = ['/login', '/login/forget', '/register', '/webview']

const history = createWebHashHistory()
let isOwnStep = false
const go = history.go
history.go = (delta, triggerListeners) => {
  if (triggerListeners !== false) isOwnStep = true
  go(delta, triggerListeners)
}

/** Starts with the login page alone; the tables of all other pages load with the first of them. */
export const router = createRouter({
  history,
  routes: [
    { path: '/login', name: 'login', component: Login },
    { path: '/:rest(.*)*', name: 'boot', component: {} },
  ],
})

let tables: Promise<typeof import('./tables')> | undefined

function loadTables() {
  tables ??= import('./tables').then(
    (module) => {
      router.removeRoute('boot')
      for (const record of module.records) router.addRoute(record)
      return module
    },
    (error) => {
      tables = undefined
      throw error
    },
  )
  return tables
}

if (service.isLogin()) loadTables().catch(() => {})

// The phone's back key (here, the browser's): whoever listens may take the step itself.
let isBackKey = false
history.listen((_to, _from, { direction }) => {
  isBackKey = direction === 'back' && !isOwnStep
  isOwnStep = false
})

router.beforeEach(async (to) => {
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
    // What a page needs first is asked for together with the start-up data. If that fails the page asks again.
    for (const { meta } of to.matched) meta.prepare?.().catch(() => {})
    // Without the start-up data the page opens all the same; the next one asks again.
    await useInitStore()
      .init()
      .catch(() => {})
  }
})
