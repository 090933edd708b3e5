/*
 * Turns a tab's code into the actions offered under it, using the code as an index into `byTab`
 * and joining each key with its text and icon. Code 4 gives only `recover`; a code beyond 5 falls
 * back to `delete` alone.
 */
import type { GoodsTab } from '@/types/goods'

const actions = {
  up: { text: '上架', icon: 'ui-shelf-on' },
  down: { text: '下架', icon: 'ui-shelf-off' },
  sync: { text: '同步', icon: 'ui-sync' },
  recover: { text: '恢复', icon: 'ui-restore' },
  ignore: { text: '忽略', icon: 'ui-ignore' },
  delete: { text: '删除', icon: 'order-delete' },
}
export type GoodsAction = keyof typeof actions

const byTab: (GoodsAction[] | undefined)[] = [
  ['up', 'down', 'sync', 'delete'],
  ['up', 'down', 'sync', 'delete'],
  ['up', 'delete'],
  ['ignore', 'delete'],
  ['recover'],
  ['sync', 'delete'],
]

/** The actions for the goods under a tab, by the tab's code. */
export const actionsBehind = (filter: NonNullable<GoodsTab['filter']>) =>
  (byTab[Number(filter)] ?? ['delete' as const]).map((key) => ({ key, ...actions[key] }))
