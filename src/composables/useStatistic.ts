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

type Report<E extends ModuleEvent> = Omit<E, 'page' | 'pageCase'>

/** Reports what the user does on a page, named by its component. A component inside it gives the page's name. */
export function useStatistic(page: MaybeRefOrGetter<string>) {
  async function here() {
    const { Statistic, views } = await tools()
    const name = toValue(page)
    return { Statistic, from: { page: name, pageCase: views.getPageCase(name) } }
  }

  async function moduleClick(click: Report<ModuleClick>) {
    const { Statistic, from } = await here()
    Statistic.MC({ ...from, ...click })
  }

  async function moduleView(view: Report<ModuleEvent> & { custom?: Record<string, string> }) {
    const { Statistic, from } = await here()
    Statistic.MV({ ...from, ...view })
  }

  async function moduleEdit(edit: Report<ModuleEvent>) {
    const { Statistic, from } = await here()
    Statistic.ME({ ...from, ...edit })
  }

  return { moduleClick, moduleView, moduleEdit }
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
