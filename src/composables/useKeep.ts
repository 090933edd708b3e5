import { getCurrentInstance } from 'vue'
import { onBeforeRouteLeave } from 'vue-router'
import { useKeepStore } from '@/store/modules/keep'

/** For a page that stays alive while the user visits the routes in its row of the `keep` store. */
export function useKeep() {
  const name = getCurrentInstance()!.type.name ?? ''
  const keep = useKeepStore()
  onBeforeRouteLeave((to) => keep.leave(name, to.name))
}
