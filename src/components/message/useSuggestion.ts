/*
 * Fetches the text of a suggestion notice, shows it as a popup or hands it to the app store as a
 * tip, and carries out the tapped button. Control runs from `afterSuggestionPush` through
 * `initSuggestionMessage` and `openGuide` to `dealWith`, which jumps or calls the service and then
 * starts over with the next waiting suggestion. The card on screen is kept in module scope and so
 * shared by all users of the composable; the waiting suggestions live in the app store.
 */
import { useRouter } from 'vue-router'
import { $api, showFailure } from '@/api'
import { useAppStore } from '@/store/modules/app'
import { level } from '@/styles/tokens'
import type { GuideButton, GuideParams, SuggestNotice, SuggestText, SuggestTips } from '@/types/app'
import type { Failure } from '@/types/reply'
import { listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { isAddress } from '@/utils/link'
import { Popup, type PopupObject } from '@/utils/popup'
import { service } from '@/utils/service'
import { $toast, underMask } from '@/utils/toast'
import { useLink } from '@/composables/useLink'

interface GuideEnds {
  /** Does what the tapped button asks for. */
  act?: (event?: GuideButton['event']) => void
  /**
   * Runs when the popup ends; a result card uses it to let `request` go on.
   */
  onEnd?: () => void
}

/** The suggestion on screen; a new one replaces it. */
let shown: PopupObject | undefined

/** Shows what the service suggests to the merchant, and does what its buttons say. */
export function useSuggestion() {
  const router = useRouter()
  const app = useAppStore()
  const { openLink } = useLink()

  /** Fetches a notice's text and shows it, unless `isDue` says by then that it is no longer wanted. */
  async function afterSuggestionPush(notice: SuggestNotice, isDue = () => true) {
    // `expire_time` is in seconds. If it is undefined, the comparison with NaN is false and the
    // notice counts as still valid.
    if (Number(notice.expire_time) <= Date.now() / 1000) return
    const query = { token: service.getToken(), msg_id: notice.msg_id }
    // A failed request gives `undefined`, so the notice is skipped without telling the user.
    const reply = await $api.call<SuggestText>('/notify/msg/', query, 'get').catch(() => undefined)
    if (!reply?.data || !isDue()) return
    const { position = 'BOTTOM', tips_title = '', simple_title = '', icon = '', ...text } = reply.data
    const { title = '', desc = '', cover = '', buttons } = text
    const guideParams = { title, desc, cover, buttons: listOf(buttons) }
    const suggestion = { position, tips_title, simple_title, icon, guideParams, notice }
    if (notice.event === 'TIPS') {
      app.setSuggestTips(suggestion)
      app.setShowTips(true)
    } else if (notice.event === 'SUGGESTION') {
      initSuggestionMessage(suggestion)
    }
  }

  function openGuide(
    title = '',
    position = 'BOTTOM',
    guideParams: GuideParams = {},
    { act = () => {}, onEnd }: GuideEnds = {},
  ) {
    const popup = Popup.new({
      component: () => import('./Guide.vue'),
      options: { guideParams },
      position: position.toLowerCase(),
      title,
      showHeader: true,
      showClose: true,
      closeOnClickOverlay: true,
      stays: true,
      zIndex: level.notice,
      onEnd,
      events: {
        btnEvent: (event?: GuideButton['event']) => {
          // The card goes first, so that it doesn't lie over what `act` opens.
          popup.destroy()
          act(event)
        },
      },
    })
    popup.show()
    return popup
  }

  function initSuggestionMessage(suggestion: SuggestTips) {
    // Ends the former card without its `act`, so that suggestion stays in the store's list.
    shown?.destroy()
    const { tips_title, position, guideParams } = suggestion
    shown = openGuide(tips_title, position, guideParams, { act: (event) => dealWith(suggestion, event) })
  }

  /**
   * Does what the tapped button asks for. The next suggestion that may open on any page (`path` "*") only opens when
   * that is done, so that it covers neither a question nor a result.
   */
  async function dealWith(suggestion: SuggestTips, event: GuideButton['event']) {
    const { notice } = suggestion
    // Must come before the action: the search in `finally` would otherwise find this same
    // suggestion again.
    app.setSuggestMessage(app.suggestMessage.filter(({ msg_id }) => msg_id !== notice?.msg_id))
    app.setShowTips(false)
    try {
      // A jump isn't waited for, but an operation is, including its question and its result card.
      if (event?.type === 'JUMP') jump(event.url)
      else if (event?.type === 'API') await request(event, suggestion)
    } finally {
      const next = app.suggestMessage.find(({ path }) => path === '*')
      if (next) void afterSuggestionPush(next)
    }
  }

  function jump(url = '') {
    if (!url || isAddress(url)) return openLink(url, { login: true })
    // For example, `/setting/base?tab=2#print` opens `/setting/base` with the query `tab=2` and
    // `anchor=print`, and keeps the hash. Without a hash, `anchor` is empty.
    const { path, query, hash } = router.resolve(url)
    router.push({ path, hash, query: { ...query, anchor: hash.slice(1) } })
  }

  async function request(event: NonNullable<GuideButton['event']>, { guideParams, tips_title }: SuggestTips) {
    // Stands outside the `try`, so a rejected question ends `request` before the call and shows no
    // failure.
    if (event.confirm) {
      await $confirmNew({ title: event.confirm_title, message: event.confirm_content, stays: true })
    }
    // The event doesn't say how to show a result; that is read from the card's first `PRIMARY`
    // button.
    const primary = guideParams?.buttons?.find((button) => button.type === 'PRIMARY')
    const mode = primary?.result_show_type?.toLowerCase()
    // Resolves when the result card ends, which holds back the next suggestion until then.
    const showResult = (result?: GuideParams) =>
      new Promise<void>((onEnd) => openGuide(tips_title, 'bottom', result, { onEnd }))
    try {
      const { message } = await underMask(() => $api.call(event.url ?? '', event.params))
      if (mode === 'toast' && message) $toast(message)
      if (mode === 'dialog') await showResult(primary?.result?.success)
    } catch (error) {
      // An `errno` means that the service answered and refused, which has a card of its own. A
      // lost connection has none and gets the general failure message, as do refusals in other
      // modes.
      const isReply = (error as Failure).errno !== undefined
      if (mode === 'dialog' && isReply) await showResult(primary?.result?.fail)
      else showFailure(error)
    }
  }

  return { afterSuggestionPush, initSuggestionMessage }
}
