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
    // A user who has already opened another page stays there.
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
  // Refusals that the user has been told of, and cancelled calls, are not logged in the console.
  if (!isFault(event.reason)) event.preventDefault()
})
window.addEventListener('error', ({ message, filename }) => {
  // So a browser tells that it has put off a measurement until the next frame, which is no fault.
  if (message.startsWith('ResizeObserver loop')) return
  sendReport({ path: location.href, error: message, errorInfo: filename })
})
start()

/**
 * All `await`s stand in this function. At the top level, files that load later and import from
 * this one would wait for them.
 */
async function start() {
  await platform.runtime.ready
  takeDeviceFacts()
  // On Android, the user must agree to the privacy policy before the app shows anything.
  if (Config.device.isAndroid && localStorage('privacyPrompt') !== '1') {
    const { askPrivacy } = await import('./privacy')
    await askPrivacy()
    localStorage('privacyPrompt', '1')
  }
  // Requests the start-up data now, so that they load together with the code that uses them.
  if (service.isLogin()) {
    void askEarly('/init/initSetting/')
    if (/^(#\/?(\?.*)?)?$/.test(location.hash)) void askEarly('/setting/getOrderTabs/')
  }
  app.use(router)
  // If the first page is ready within half a second, it is drawn at once. Otherwise the logo shows until it is.
  await Promise.race([router.isReady().catch(() => {}), wait(500)])
  app.mount('#root')
}

/** Refusals by the service or the phone, and cancelled calls, are not faults of the client. */
function isFault(error: unknown): error is Error {
  return error instanceof Error && !(error instanceof PlatformError)
}

/** Tells the user of a refusal, and reports a fault of the client to its developers. */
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
