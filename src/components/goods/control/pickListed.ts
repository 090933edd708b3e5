import type { Fields } from '@/api/HttpRequest'
import type { Key } from '@/components/kit/choices'
import { level } from '@/styles/tokens'
import { openSheet } from '@/utils/popup'

export interface ScopeQuestion {
  title: string
  value: Key[]
  searchPlaceholder: string
  selectTypeName: string
}

export interface Listed {
  /** Where a row has its name. */
  titleKey?: string
  /** On the goods server. */
  path: string
  fields?: Fields
  /** The rows come page by page. */
  isPaged?: boolean
  /** With so many rows they can be searched, and further pages asked for. */
  searchFrom?: number
}

/** Any number of rows that the goods server lists; answers with their ids. */
export const pickListed = ({ title, ...options }: ScopeQuestion & Listed) =>
  openSheet<Key[]>((sheet) => ({
    // What is ticked waits with its form behind another page.
    id: 'page-popup',
    title,
    titleCenter: true,
    component: () => import('./ListedChoice.vue'),
    options,
    events: { confirm: sheet.answer },
    zIndex: level.sheet,
  }))
