import { getCurrentInstance, inject, onActivated, onUnmounted } from 'vue'
import { matchedRouteKey, onBeforeRouteLeave, useRouter, type RouteLocation } from 'vue-router'
import { useKeepStore } from '@/store/modules/keep'

const place = () => Number(history.state?.position ?? 0)

/**
 * Keeps a page alive while the user visits one of these routes, or without `routes` any other page. The
 * latter is for pages that take long to fill in: a notice can lead anywhere, and after going back all must be
 * as it was. Going back from the page itself ends it, wherever that leads. The page is only shown again when
 * the user goes back to it; if it is opened anew, it starts from the beginning. If a page's input can change
 * while the page is open, use the input as the key of its content.
 */
export function useKeep(
  routes?: string[],
  { isReused = false }: { /** True: reopened, it goes on as it was. */ isReused?: boolean } = {},
) {
  const name = getCurrentInstance()!.type.name ?? ''
  const route = inject(matchedRouteKey, undefined)?.value
  const router = useRouter()
  const keep = useKeepStore()
  let own = place()
  onActivated(() => (own = place()))
  onBeforeRouteLeave((to) => {
    // After a step back, the browser's history position is already lower here. After a step
    // forward, it hasn't changed yet.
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
