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
  /** The field that holds a row's name. */
  titleKey?: string
  /** Path on the goods server. */
  path: string
  fields?: Fields
  /** The service sends the rows page by page. */
  isPaged?: boolean
  /** With this many rows the list gets a search field, and a button that loads further pages. */
  searchFrom?: number
}

/** Asks the user to tick any number of rows that the goods server lists. Resolves with their ids. */
export const pickListed = ({ title, ...options }: ScopeQuestion & Listed) =>
  openSheet<Key[]>((sheet) => ({
    // With this id the sheet belongs to its page: it waits there with what is ticked while another page is open.
    id: 'page-popup',
    title,
    titleCenter: true,
    component: () => import('./ListedChoice.vue'),
    options,
    events: { confirm: sheet.answer },
    zIndex: level.sheet,
  }))
