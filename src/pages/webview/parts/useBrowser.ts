import { computed, onMounted, ref, watch, type ShallowRef } from 'vue'
import { onBeforeRouteLeave, onBeforeRouteUpdate, useRoute, useRouter } from 'vue-router'
import { pageInput, usePageInput } from '@/composables/pageInput'
import { useBusEvent } from '@/composables/useBusEvent'
import type { SubView } from '@/platform'
import { openSubView } from '@/platform/subView'
import { useAppStore } from '@/store/modules/app'
import { useSettingStore } from '@/store/modules/setting'
import { eventBus } from '@/utils/eventBus'
import { getQueryVariable, isAddress } from '@/utils/link'
import { Statistic } from '@/utils/statistic'
import { $toast } from '@/utils/toast'
import { endMarker, trustedInput, type BrowserInput } from './endings'

/** Shows a web page in `place` and ends the visit: by hand, or when a sign-up or binding has succeeded. */
export function useBrowser(place: Readonly<ShallowRef<HTMLElement | null>>) {
  const router = useRouter()
  const route = useRoute()
  const app = useAppStore()
  const given = usePageInput<BrowserInput>()
  const input = computed(() => trustedInput(given.value, route.query))
  const title = ref('')
  const failure = ref('')
  /** The web page hasn't shown anything yet. */
  const isComing = ref(false)
  let view: SubView | undefined
  let ending: Promise<unknown> | undefined
  /** The lists of online shops have been told how the visit to a platform's page ended. */
  let isTold = false

  function open() {
    const { url = '', html, title: name = '' } = input.value
    title.value = name
    // The address is also missing after a reload of the client.
    failure.value = html || isAddress(url) ? '' : '无法打开该地址'
    ending = undefined
    isTold = false
    isComing.value = !failure.value
    view = openSubView(place.value!, {
      url,
      html,
      onLoad: () => (isComing.value = false),
      onTitle: (text) => (title.value = text),
      marker: endMarker(input.value),
      onMarker: succeed,
    })
  }

  /** However the page is left, the web page is closed first, because its own visits are in the history too. */
  async function close() {
    const open = view
    view = undefined
    // Some platforms' binding pages were opened with the user agent of a desktop browser.
    app.resetUserAgent()
    await open?.close()
    // Not every platform reports that a shop was bound or unbound, and the service's push may be late. So the
    // lists of online shops are told to load again.
    const isPlatform = ['bind', 'release'].includes(input.value.refer ?? '')
    if (open && isPlatform && !isTold) eventBus.$emit('channelAuthFinished')
  }

  /** Resolves when the page before this one is shown again. */
  const stepBack = () =>
    new Promise<void>((resolve) => {
      const stop = router.afterEach(() => {
        stop()
        resolve()
      })
      if (history.state?.back) router.back()
      else router.replace('/')
    })

  const end = (leave: () => Promise<unknown> = stepBack) => (ending ??= close().then(leave))

  function endByItself(leave?: () => Promise<unknown>) {
    if (ending) return
    eventBus.$emit('webviewEnded')
    end(leave)
  }

  function back() {
    if (view?.canGoBack()) view.back()
    else end()
  }

  /**
   * Opens the settings of a courier company after its account was bound. If the user came from these settings, to
   * change the account, the old page is replaced: otherwise the way back would lead to it.
   */
  async function showSettings(id: string, provider: Record<string, unknown>) {
    const { path } = router.resolve({ name: 'logisticSetting' })
    const isChange = String(history.state?.back).split('?')[0] === path
    if (isChange) await stepBack()
    const known = isChange ? router.currentRoute.value.query : {}
    await router.replace(pageInput('logisticSetting', { ...provider, ...known, id }))
  }

  function succeed(reached: string) {
    if (ending) return
    const { refer, channel, logistic_tag: tag = '', logistic_name: name, shop_id } = input.value
    if (refer === 'register') return endByItself(() => router.replace('/login'))

    if (channel === 'logistic') {
      $toast('绑定成功')
      const id = getQueryVariable(reached, 'logistic_id') || getQueryVariable(view!.url(), 'logistic_id')
      Statistic.eventTrig('logistic', { action: `webview__${tag}__auth_url__success` })
      return endByItself(() => showSettings(id, { shop_id, tag, name }))
    }

    $toast(refer === 'release' ? '解绑成功' : '门店绑定成功')
    if (channel === 'eleme')
      useSettingStore()
        .getSetting(true)
        .catch(() => {})
    eventBus.$emit('channelAuthFinished')
    isTold = true
    endByItself()
  }

  onMounted(open)
  onBeforeRouteUpdate(close)
  watch(given, open, { flush: 'post' })
  onBeforeRouteLeave(close)
  useBusEvent('backbutton', back)
  useBusEvent('closeWebview', (done) => end().then(done))
  useBusEvent('channelBindSuccess', () => {
    isTold = true
    endByItself()
  })

  return { input, title, failure, isComing, back, close: () => end() }
}
