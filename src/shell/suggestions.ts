import { useRouter } from 'vue-router'
import { useSuggestion } from '@/composables/useSuggestion'
import { useAppStore } from '@/store/modules/app'
import type { SuggestNotice } from '@/types/app'

const everywhere = ['*', '', 'orderIndex']

/** Notices that the service wants shown on a page: at once, or when the user comes to it and stays. */
export function useSuggestionQueue() {
  const router = useRouter()
  const app = useAppStore()
  const { afterSuggestionPush } = useSuggestion()
  let timer: ReturnType<typeof setTimeout> | undefined

  /** The queue without what is stale, which would hide those behind it. */
  function queue(added: SuggestNotice[] = []) {
    const now = Date.now() / 1000
    const notices = [...added, ...app.suggestMessage]
      .filter((notice) => Number(notice.expire_time ?? 0) > now)
      .sort((a, b) => Number(a.expire_time) - Number(b.expire_time))
    app.setSuggestMessage(notices)
    return notices
  }

  const show = (notice: SuggestNotice) =>
    setTimeout(afterSuggestionPush, Number(notice.delay_time ?? 0), notice)

  function receive(notice: SuggestNotice) {
    queue([notice])
    if (everywhere.includes(notice.path ?? '')) show(notice)
  }

  router.beforeEach(() => clearTimeout(timer))
  router.afterEach((to) => {
    const place = to.fullPath.toLowerCase().split('/?')[0]
    const notice = queue().find(({ path }) => (path || '*').toLowerCase() === place)
    if (notice) timer = show(notice)
  })

  return { receive }
}
