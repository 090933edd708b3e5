import { onActivated, onMounted, toValue, type MaybeRefOrGetter } from 'vue'
import type { ModuleClick, ModuleEvent } from '@/utils/statistic'
import { afterPaint } from '@/utils/timing'

const load = () => Promise.all([import('@/utils/statistic'), import('@/store/modules/statistic')])
type Tools = Awaited<ReturnType<typeof load>>
let loaded: Tools | undefined

/** Runs after the page was drawn. Nobody waits for a report, or hears of one that a bad line prevents. */
async function withTools(
  run: (statistic: Tools[0]['Statistic'], views: ReturnType<Tools[1]['useStatisticStore']>) => void,
) {
  await afterPaint()
  loaded ??= await load().catch(() => undefined)
  if (loaded) run(loaded[0].Statistic, loaded[1].useStatisticStore())
}

type Report<E extends ModuleEvent> = Omit<E, 'page' | 'pageCase'>

/**
 * Reports what the user does on a page, named by its component. A component inside it gives the page's name; a page
 * whose views aren't counted reports under the view of the one that it was opened from.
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

/** The same for the page itself, which also reports each time it is entered. */
export function usePageStatistic(page: string) {
  let isEntered = false
  const enter = async () => {
    if (isEntered) return
    isEntered = true
    await withTools((_statistic, views) => views.viewPage(page))
    isEntered = false
  }
  // A page in the page cache is both mounted and activated when it first opens.
  onMounted(enter)
  onActivated(enter)
  return useStatistic(page)
}
