import { getCurrentInstance, inject, onActivated, onUnmounted } from 'vue'
import { matchedRouteKey, onBeforeRouteLeave, useRouter, type RouteLocation } from 'vue-router'
import { useKeepStore } from '@/store/modules/keep'

const place = () => Number(history.state?.position ?? 0)

/**
 * For a page that stays alive while the user visits one of these routes. Without them it does so wherever he goes: for what
 * takes long to fill in, as a notice can lead to any page, and whoever steps back finds all as it was. Whoever steps back
 * from it is done with it, wherever the step leads. It comes back only to who steps back to it: opened anew, it begins anew.
 * A page whose input can change while it is open keys its content by that.
 */
export function useKeep(
  routes?: string[],
  { isReused = false }: { /** Opened anew, it goes on as it was. */ isReused?: boolean } = {},
) {
  const name = getCurrentInstance()!.type.name ?? ''
  const route = inject(matchedRouteKey, undefined)?.value
  const router = useRouter()
  const keep = useKeepStore()
  let own = place()
  onActivated(() => (own = place()))
  onBeforeRouteLeave((to) => {
    // By now the browser has made its step back, but none that leads on.
    const isBack = place() < own
    if (!isBack && (!routes || routes.includes(String(to.name)))) keep.addCache(name)
    else keep.delCache(name)
  })

  if (isReused) return
  const isOf = ({ matched }: Pick<RouteLocation, 'matched'>) => !!route && matched.includes(route)
  function isBackHere() {
    const { current } = history.state ?? {}
    return place() === own && (!current || isOf(router.resolve(current)))
  }
  onUnmounted(router.beforeResolve((to) => void (isOf(to) && !isBackHere() && keep.delCache(name))))
}
