import { useRouter } from 'vue-router'
import { useSuggestion } from '@/components/message/useSuggestion'
import { useAppStore } from '@/store/modules/app'
import type { SuggestNotice } from '@/types/app'

type Fits = (notice: SuggestNotice) => boolean

const fitsEveryPage: Fits = ({ path = '' }) => ['*', '', 'orderIndex'].includes(path)

/**
 * Keeps notices that the service wants shown on a certain page. They are shown at once, or when the user
 * opens that page and stays there.
 */
export function useSuggestionQueue() {
  const router = useRouter()
  const app = useAppStore()
  const { afterSuggestionPush } = useSuggestion()
  let timer: ReturnType<typeof setTimeout> | undefined

  /** The queue with new notices added. Expired notices are removed, because they would hide the ones behind them. */
  function queue(added: SuggestNotice[] = []) {
    const now = Date.now() / 1000
    const notices = [...added, ...app.suggestMessage]
      .filter((notice) => Number(notice.expire_time ?? 0) > now)
      .sort((a, b) => Number(a.expire_time) - Number(b.expire_time))
    app.setSuggestMessage(notices)
    return notices
  }

  /** Picks the notice after the delay: by then another may be first, or the user may have signed out. */
  const showLater = (fits: Fits, { delay_time = 0 }: SuggestNotice, isDue?: () => boolean) =>
    setTimeout(() => {
      const notice = queue().find(fits)
      if (notice) afterSuggestionPush(notice, isDue)
    }, Number(delay_time))

  function receive(notice: SuggestNotice) {
    const isCurrent = queue([notice]).includes(notice)
    if (isCurrent && fitsEveryPage(notice)) showLater(fitsEveryPage, notice)
  }

  router.afterEach((to, _from, failure) => {
    // Going back may only have closed a sheet.
    if (failure) return
    clearTimeout(timer)
    const place = to.fullPath.toLowerCase().split('/?')[0]
    const isHere: Fits = ({ path }) => (path || '*').toLowerCase() === place
    const notice = queue().find(isHere)
    if (notice) timer = showLater(isHere, notice, () => router.currentRoute.value === to)
  })

  return { receive }
}
