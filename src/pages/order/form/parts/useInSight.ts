import { onScopeDispose, type Ref } from 'vue'
import { scrollBoxOf } from '@/components/kit/watchEnd'

/** The keyboard takes half the screen. Whoever types into one of these fields sees them all in the other half. */
export function useInSight(fields: Readonly<Ref<HTMLElement | null>>) {
  const view = window.visualViewport
  let height = view?.height ?? 0

  function onResize() {
    const isLower = view!.height < height
    height = view!.height
    if (!isLower || !fields.value?.contains(document.activeElement)) return
    const box = scrollBoxOf(fields.value)
    const top = fields.value.getBoundingClientRect().top - box.getBoundingClientRect().top
    box.scrollBy({ top, behavior: 'smooth' })
  }

  view?.addEventListener('resize', onResize)
  onScopeDispose(() => view?.removeEventListener('resize', onResize))
}
