import { level } from '@/styles/tokens'
import type { ChannelAuthInfo } from '@/types/channel'
import { openSheet, type PopupOptions, type Sheet } from '@/utils/popup'

/** A binding that is under way: what is known of the platform, and what its dialogs can open. */
export interface Binding {
  /** The platform's key, and its name as its tab shows it. */
  tag: string
  name: string
  info: ChannelAuthInfo
  /** Counts a step of the binding in the statistics. */
  report(step?: string): void
  /** Opens a page of the platform, on which the merchant subscribes to the service or authorises it. */
  openBrowser(page: PlatformPage): void
  /** Opens a help page; without an address nothing happens. */
  openHelp(address?: string): void
  /** Contacts the service's support staff. */
  contact(): void
}

interface PlatformPage {
  url?: string
  title?: string
  /** Key of the platform. By it the browser page knows the address that means success (`endMarker`). */
  channel?: string
  /** Hides the back button, which would lead through the platform's own pages. */
  hideBack?: boolean
}

/** Opens a sheet that stays open behind the platform's pages and the printer form. */
export const openBindingSheet = <Answer>(describe: (sheet: Sheet<Answer>) => PopupOptions) =>
  openSheet<Answer>((sheet) => ({ id: 'page-popup', zIndex: level.sheet, ...describe(sheet) }))
