import { onActivated, onMounted, toValue, type MaybeRefOrGetter } from 'vue'
import type { ModuleClick, ModuleEvent } from '@/utils/statistic'
import { afterPaint } from '@/utils/timing'

const load = () => Promise.all([import('@/utils/statistic'), import('@/store/modules/statistic')])
let loaded: Awaited<ReturnType<typeof load>> | undefined

/** Loads after the page: nobody waits for a report. */
async function tools() {
  await afterPaint()
  const [{ Statistic }, { useStatisticStore }] = (loaded ??= await load())
  return { Statistic, views: useStatisticStore() }
}

type Click = Omit<ModuleClick, 'page' | 'pageCase'>
type View = Omit<ModuleEvent, 'page' | 'pageCase'> & { custom?: Record<string, string> }

/** Reports what the user does on a page, named by its component. A component inside it gives the page's name. */
export function useStatistic(page: MaybeRefOrGetter<string>) {
  async function moduleClick(click: Click) {
    const { Statistic, views } = await tools()
    const name = toValue(page)
    Statistic.MC({ page: name, pageCase: views.getPageCase(name), ...click })
  }

  async function moduleView(view: View) {
    const { Statistic, views } = await tools()
    const name = toValue(page)
    Statistic.MV({ page: name, pageCase: views.getPageCase(name), ...view })
  }

  return { moduleClick, moduleView }
}

/** The same for the page itself, which also reports each time it is entered. */
export function usePageStatistic(page: string) {
  let isEntered = false
  const enter = async () => {
    if (isEntered) return
    isEntered = true
    const { views } = await tools()
    views.viewPage(page)
    isEntered = false
  }
  // A page in the page cache is both mounted and activated when it first opens.
  onMounted(enter)
  onActivated(enter)
  return useStatistic(page)
}
