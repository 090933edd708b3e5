import type { Fields } from '@/api/HttpRequest'
import type { Key } from '@/components/kit/choices'
import { $toast } from '@/utils/toast'
import { pickListed, type ScopeQuestion } from './pickListed'

/** One step of choosing what a price rule or lock of the head office applies to: stores, categories, goods ... */
export interface ScopeStep<T> {
  /** The record's field that holds the chosen ids. */
  field: keyof T & string
  name: string
  /** The Chinese measure word for counting them. */
  counter: string
  /** Returns a message if the user has to fill in something else first. */
  obstacle?: (record: T) => string | undefined
  choose: (question: ScopeQuestion, record: T) => Promise<Key[]>
  /** What to tell if this choice has emptied later steps for which nothing can be chosen any more. */
  widened?: (record: T) => string | undefined
}

interface GoodsScope {
  category_ids: Key[]
  goods_ids: Key[]
}

/** The last two steps: categories and goods of the shops or stores that `owner` names. */
export const goodsSteps = <T extends GoodsScope>(
  kind: 'shop' | 'mer',
  owner: (record: T) => Fields,
  obstacle: ScopeStep<T>['obstacle'],
): ScopeStep<T>[] => [
  {
    field: 'category_ids',
    name: '分类',
    counter: '个',
    obstacle,
    choose: (question, record) =>
      pickListed({
        ...question,
        path: `/set/${kind}Categorys/`,
        fields: owner(record),
        isPaged: true,
        searchFrom: 0,
      }),
  },
  {
    field: 'goods_ids',
    name: '商品',
    counter: '个',
    obstacle,
    choose: (question, record) =>
      pickListed({
        ...question,
        path: `/set/${kind}Goods/`,
        fields: { ...owner(record), category_ids: record.category_ids },
        isPaged: true,
      }),
  },
]

/** A form row for each step. A new choice empties the later steps, which depended on the old choice. */
export const scopeCells = <T extends object>(record: T, steps: ScopeStep<T>[]) =>
  steps.map(({ field, name, counter, obstacle, choose, widened }, at) => {
    const ids = record as Record<string, Key[]>
    const value = ids[field]!
    return {
      title: name,
      hintText: `选择${name}`,
      content: value.length ? `已选${value.length}${counter}${name}` : '',
      async onClick() {
        const reason = obstacle?.(record)
        if (reason) return $toast(reason)
        ids[field] = await choose(
          {
            title: `选择${name}`,
            value,
            searchPlaceholder: `请输入${name}名称`,
            selectTypeName: name,
          },
          record,
        )
        const emptied = steps.slice(at + 1).filter((narrower) => ids[narrower.field]!.length)
        for (const narrower of emptied) ids[narrower.field] = []
        // Saved without them, the record would hold for all goods.
        const again = `请重新选择${emptied.map((narrower) => narrower.name).join('、')}`
        if (emptied.length) $toast(widened?.(record) ?? again)
      },
    }
  })
