import { createApp } from 'vue'
import { createPinia } from 'pinia'
import App from './App.vue'
import { http, showFailure } from './api'
import { askEarly } from './api/early'
import { Config } from './config'
import { platform, PlatformError } from './platform'
import { router } from './router'
import { applyTokens } from './styles/tokens'
import './styles/global.css'
import { service } from './utils/service'
import { localStorage } from './utils/storage'
import { wait } from './utils/timing'

applyTokens()

http.setSession({
  isLoginPage: () => router.currentRoute.value.path === '/login',
  onExpired: async () => {
    const { logOut } = await import('./store/session')
    logOut()
    await router.replace('/login')
  },
  leaveMaking: async () => {
    // Who has gone elsewhere stays there.
    if (router.currentRoute.value.path.startsWith('/make/')) await router.replace('/my')
  },
})

const app = createApp(App).use(createPinia())
app.config.errorHandler = (error) => {
  if (isFault(error)) console.error(error)
  notCaught(error)
}
window.addEventListener('unhandledrejection', (event) => {
  notCaught(event.reason)
  // What the user was told, or nobody needs to know, is no fault for the console.
  if (!isFault(event.reason)) event.preventDefault()
})
window.addEventListener('error', ({ message, filename }) => {
  sendReport({ path: location.href, error: message, errorInfo: filename })
})
start()

/** No `await` stands outside of it: files that load later import from this one, and would wait for its end. */
async function start() {
  await platform.runtime.ready
  takeDeviceFacts()
  // On Android the phone's user agrees before the app shows anything.
  if (Config.device.isAndroid && localStorage('privacyPrompt') !== '1') {
    const { askPrivacy } = await import('./privacy')
    await askPrivacy()
    localStorage('privacyPrompt', '1')
  }
  // The start-up data come together with the code that takes them.
  if (service.isLogin()) {
    void askEarly('/init/initSetting/')
    if (/^(#\/?(\?.*)?)?$/.test(location.hash)) void askEarly('/setting/getOrderTabs/')
  }
  app.use(router)
  // A first page that is there at once is drawn at once; for any other the logo stands.
  await Promise.race([router.isReady().catch(() => {}), wait(100)])
  app.mount('#root')
}

/** A refusal of the service or the phone, and a call that was cancelled, are none. */
function isFault(error: unknown): error is Error {
  return error instanceof Error && !(error instanceof PlatformError)
}

/** A refusal is told to the user, a fault of the client to its makers. */
function notCaught(error: unknown) {
  if (!isFault(error)) return showFailure(error)
  const { name, message, stack = '' } = error
  sendReport({ path: router.currentRoute.value.path, error: name + message, errorInfo: stack })
}

function sendReport(fault: { path: string; error: string; errorInfo: string }) {
  import('./api/report').then(
    ({ report }) => report.error(fault),
    () => {},
  )
}

function takeDeviceFacts() {
  const { info, device } = platform.runtime
  Config.version = info.version
  Config.clientVersion = info.innerVersion
  Object.assign(Config.device, {
    isAndroid: device.osName === 'Android',
    isIOS: device.osName === 'iOS',
    model: device.model,
    imsi: device.imsi,
    vendor: device.vendor,
    uuid: device.uuid,
    version: device.osVersion,
    osName: device.osName,
    language: device.language,
  })
  service.setDeviceInfo({ ...device })
}
