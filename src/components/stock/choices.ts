import type { Choice } from '@/types/app'
import type { FlatCategory } from '@/types/stock'
import { listOf } from '@/utils/data'

export interface CategoryNode extends FlatCategory {
  child: CategoryNode[]
}

/** Turns a flat list into the first-level categories, each with its subcategories in `child`. */
export function categoryTree(rows?: FlatCategory[]) {
  const nodes = listOf(rows).map((row): CategoryNode => ({ ...row, child: [] }))
  const known = new Map(nodes.map((node) => [String(node.value), node]))
  const isBelow = (node: CategoryNode) => known.has(String(node.parent_id)) && node.parent_id !== node.value
  for (const node of nodes) if (isBelow(node)) known.get(String(node.parent_id))!.child.push(node)
  return nodes.filter((node) => !isBelow(node))
}

/** Names by id, for a picker. */
export const namesOf = (rows?: Choice[]) =>
  Object.fromEntries(
    listOf(rows)
      .filter(({ value, name }) => value && name)
      .map(({ value, name }) => [value, name]),
  )
