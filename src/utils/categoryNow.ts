import type { Failure } from '@/types/reply'

interface Entry {
  id: number | string
  name: string
}

/**
 * Finds the name and the parent of a category in two levels. A save sends both, so the one that the user doesn't change
 * must be as the service has it now.
 */
export function categoryNow(rows: { parent: Entry; child: Entry[] }[], id: Entry['id']) {
  for (const { parent, child } of rows) {
    const entry = [parent, ...child].find((each) => String(each.id) === String(id))
    if (entry) return { name: entry.name, parent_id: entry === parent ? '' : parent.id }
  }
  throw { message: '分类已删除' } satisfies Failure
}
