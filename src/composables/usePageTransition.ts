import { onScopeDispose, ref } from 'vue'
import { useRouter } from 'vue-router'

/** How the next page enters: from the right, from the left when going back, or as its route says. */
export function usePageTransition() {
  const transition = ref('')
  let position = Number(history.state?.position ?? 0)
  const stop = useRouter().afterEach((to, from, failure) => {
    // A step back that only closed a sheet hasn't changed the page.
    if (failure) return
    const next = Number(history.state?.position ?? 0)
    const isFirst = !from.matched.length
    if (isFirst) transition.value = ''
    else if (next < position) transition.value = 'fadeInLeft'
    else transition.value = (to.meta.transition as string) ?? 'fadeInRight'
    position = next
  })
  onScopeDispose(stop)
  return transition
}
