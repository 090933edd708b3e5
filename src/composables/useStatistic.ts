import { onActivated, onBeforeMount, toValue, type MaybeRefOrGetter } from 'vue'
import type { ModuleClick, ModuleEvent } from '@/utils/statistic'
import { keepLoaded } from '@/utils/lazy'
import { afterPaint } from '@/utils/timing'

/** Loaded once for all callers, so that reports go out in their sequence: the page's view before what is on the page. */
const load = keepLoaded(() => Promise.all([import('@/utils/statistic'), import('@/store/modules/statistic')]))
type Tools = Awaited<ReturnType<typeof load>>

/**
 * Calls `run` after the page was drawn. Nothing waits for a report, and one that fails on a bad connection is dropped
 * silently.
 */
async function withTools(
  run: (statistic: Tools[0]['Statistic'], views: ReturnType<Tools[1]['useStatisticStore']>) => void,
) {
  await afterPaint()
  const loaded = await load().catch(() => undefined)
  if (loaded) run(loaded[0].Statistic, loaded[1].useStatisticStore())
}

type Report<E extends ModuleEvent> = Omit<E, 'page' | 'pageCase'>

/**
 * Reports for the usage statistics what the user does on a page; `page` is the name of its component. Components inside
 * a page pass the page's name. A page whose views aren't counted passes the page from which it was opened as `viewed`.
 */
export function useStatistic(page: MaybeRefOrGetter<string>, viewed = page) {
  const report = (
    send: (statistic: Tools[0]['Statistic'], from: Pick<ModuleEvent, 'page' | 'pageCase'>) => void,
  ) =>
    withTools((statistic, views) => {
      send(statistic, { page: toValue(page), pageCase: views.getPageCase(toValue(viewed)) })
    })

  const moduleClick = (click: Report<ModuleClick>) =>
    report((statistic, from) => statistic.MC({ ...from, ...click }))
  const moduleView = (view: Report<ModuleEvent> & { custom?: Record<string, string> }) =>
    report((statistic, from) => statistic.MV({ ...from, ...view }))
  const moduleEdit = (edit: Report<ModuleEvent>) =>
    report((statistic, from) => statistic.ME({ ...from, ...edit }))

  return { moduleClick, moduleView, moduleEdit }
}

/** Like `useStatistic`, for the page itself: also reports each time the page is opened. */
export function usePageStatistic(page: string) {
  let isEntered = false
  const enter = async () => {
    if (isEntered) return
    isEntered = true
    await withTools((_statistic, views) => views.viewPage(page))
    isEntered = false
  }
  // Before the components inside it, whose reports would otherwise count as views of their own. A page that is kept
  // alive (`KeepAlive`) is both mounted and activated when it first opens.
  onBeforeMount(enter)
  onActivated(enter)
  return useStatistic(page)
}
