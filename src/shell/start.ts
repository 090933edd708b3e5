import { watch } from 'vue'
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { Config } from '@/config'
import { loadIconScript } from '@/icons/serviceScript'
import { platform } from '@/platform'
import { useAppStore } from '@/store/modules/app'
import { useImStore } from '@/store/modules/im'
import { useInitStore } from '@/store/modules/init'
import { useServiceStore } from '@/store/modules/service'
import { isTablet } from '@/utils/device'
import { eventBus } from '@/utils/eventBus'
import { PerformanceMonitor } from '@/utils/metric'
import { player } from '@/utils/player'
import { service } from '@/utils/service'
import { afterPaint } from '@/utils/timing'
import { makeRoomForKeyboard } from './keyboard'
import { tapByKey } from './keys'
import { usePush } from './push'

/** What the root view does once the first page stands: it announces the phone and begins to listen. */
export function startShell() {
  const router = useRouter()
  const { runtime, push } = platform
  const app = useAppStore()

  tapByKey()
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
  $api.call('/init/init/', { cid: push.clientId }).catch(() => {})

  // The service's icons add to the client's own. A failure is silent: the next start-up data ask again.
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

  // Without the merchant's settings new orders make no sound: what the start could not load is asked for again.
  const loadMissing = () => {
    if (service.isLogin()) init.init().catch(() => {})
  }
  eventBus.$on('refreshOrder', loadMissing)
  eventBus.$on('appResume', loadMissing)

  // What waits for the staff must be on the order list when they come back to it, and customers who wrote in the badge.
  const loadMessages = () => {
    if (!service.isLogin()) return
    app.initMessage().catch(() => {})
    useImStore().notify()
  }
  eventBus.$on('initMessage', loadMessages)
  eventBus.$on('appResume', loadMessages)

  // Order screens offer the shops that there are.
  eventBus.$on('channelBindSuccess', app.renewChoices)
  eventBus.$on('channelAuthFinished', app.renewChoices)

  const handlers = usePush()
  push.onReceive(handlers.receive)
  // Before the line stands nobody hears of new orders and customers.
  push.onGap(() => eventBus.$emit('refreshOrder'))
  push.onGap(loadMessages)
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
