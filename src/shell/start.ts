import { watch } from 'vue'
import { useRouter } from 'vue-router'
import { keepWaysOpen } from '@/components/hosts/waysOut'
import { Config } from '@/config'
import { loadIconScript } from '@/icons/serviceScript'
import { platform } from '@/platform'
import { announcePhone } from '@/store/announcePhone'
import { useAppStore } from '@/store/modules/app'
import { useImStore } from '@/store/modules/im'
import { useInitStore } from '@/store/modules/init'
import { useServiceStore } from '@/store/modules/service'
import { followDay } from '@/utils/currentDay'
import { isTablet } from '@/utils/device'
import { eventBus } from '@/utils/eventBus'
import { PerformanceMonitor } from '@/utils/metric'
import { player } from '@/utils/player'
import { service } from '@/utils/service'
import { afterPaint } from '@/utils/timing'
import { makeRoomForKeyboard } from './keyboard'
import { tapByKey } from './keys'
import { usePush } from './push'

/**
 * The root view calls this once the first page is shown: it tells the service about the phone, and starts to
 * listen for pushes and links.
 */
export function startShell() {
  const router = useRouter()
  const { runtime, push } = platform
  const app = useAppStore()

  tapByKey()
  keepWaysOpen()
  if (Config.device.isIOS) document.addEventListener('click', player.unlock, { once: true, capture: true })
  runtime.clearBadge()
  runtime.onPause(() => eventBus.$emit('appPause'))
  runtime.onResume(() => {
    eventBus.$emit('appResume')
    runtime.clearBadge()
  })

  app.initUserAgent(navigator.userAgent)
  const measure = () =>
    app.setClientInfo({ resolutionWidth: window.innerWidth, resolutionHeight: window.innerHeight })
  measure()
  window.addEventListener('resize', measure)
  makeRoomForKeyboard()

  if (service.isLogin())
    useServiceStore()
      .getAccountCustomer()
      .catch(() => {})
  announcePhone()

  // The service's icons are added to the client's own. If they can't be loaded, the address is cleared. The next
  // start-up data set it again, and the icons are loaded then.
  const init = useInitStore()
  watch(
    () => init.iconScript,
    async (src) => {
      if (!src) return
      await afterPaint()
      await loadIconScript(src).catch(() => {
        if (init.iconScript === src) init.iconScript = ''
      })
    },
    { immediate: true },
  )

  // Without the merchant's settings, new orders make no sound: load again what failed to load at the start.
  const loadMissing = () => {
    if (service.isLogin()) init.init().catch(() => {})
  }
  eventBus.$on('refreshOrder', loadMissing)
  eventBus.$on('appResume', loadMissing)

  // Each phone looks at its own second of the minute, so that not all ask the service at midnight sharp. One that sleeps
  // or has no line looks afterwards: what it asked for now would be lost. In the first two minutes of a day none looks:
  // the phone's clock may be ahead of the service's, which would still send yesterday's rows.
  const isSettled = () => Date.now() >= new Date().setHours(0, 2, 0, 0)
  const lookAtDay = () => void (!document.hidden && navigator.onLine && isSettled() && followDay())
  setInterval(lookAtDay, 60_000)
  eventBus.$on('appResume', lookAtDay)

  // The order list must show what waits for the staff, and the badge must count the customers who wrote.
  const loadMessages = () => {
    if (!service.isLogin()) return
    app.initMessage().catch(() => {})
    useImStore().notify()
  }
  eventBus.$on('initMessage', loadMessages)

  // Order pages offer a choice of shops, which must be loaded again when an online shop has been bound.
  eventBus.$on('channelBindSuccess', app.renewChoices)
  eventBus.$on('channelAuthFinished', app.renewChoices)

  const handlers = usePush()
  push.onReceive(handlers.receive)
  // While the app was asleep or the connection for pushes was down, no news arrived of orders, customers, or other rights
  // and shops of the account: load them.
  push.onGap(() => eventBus.$emit('refreshOrder'))
  const catchUp = () => {
    loadMessages()
    if (service.isLogin()) handlers.reloadAccount().catch(() => {})
  }
  eventBus.$on('appResume', catchUp)
  push.onGap(catchUp)
  runtime.lockOrientation(
    isTablet() ? ['landscape-primary', 'landscape-secondary', 'portrait-primary'] : ['portrait-primary'],
  )
  push.onClick(handlers.click)

  runtime.onLink((link) => {
    const open = () => router.replace(`/${link.replace('quelvor://', '')}`)
    if (router.currentRoute.value.name === 'webview') eventBus.$emit('closeWebview', open)
    else open()
  })

  PerformanceMonitor.start()
}
