import { createApp } from 'vue'
import { createPinia } from 'pinia'
import App from './App.vue'
import { http } from './api'
import { Config } from './config'
import { platform } from './platform'
import { router } from './router'
import { applyTokens } from './styles/tokens'
import './styles/global.css'
import { service } from './utils/service'
import { localStorage } from './utils/storage'

applyTokens()
await platform.runtime.ready
takeDeviceFacts()

// On Android the phone's user agrees before the app shows anything.
if (Config.device.isAndroid && localStorage('privacyPrompt') !== '1') {
  const { askPrivacy } = await import('./privacy')
  await askPrivacy()
  localStorage('privacyPrompt', '1')
}

http.setSession({
  isLoginPage: () => router.currentRoute.value.path === '/login',
  onExpired: async () => {
    const { logOut } = await import('./store/session')
    logOut()
    await router.replace('/login')
  },
})

const app = createApp(App)
app.use(createPinia()).use(router)
app.config.errorHandler = async (error) => {
  console.error(error)
  const { report } = await import('./api/report')
  const { name = '', message = '', stack } = (error ?? {}) as Error
  report.error({
    path: router.currentRoute.value.path,
    error: name + message,
    errorInfo: stack ?? String(error),
  })
}
window.addEventListener('error', async ({ message, filename }) => {
  const { report } = await import('./api/report')
  report.error({ path: location.href, error: message, errorInfo: filename })
})
app.mount('#root')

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
