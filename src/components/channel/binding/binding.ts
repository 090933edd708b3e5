import { level } from '@/styles/tokens'
import type { ChannelAuthInfo } from '@/types/channel'
import { openSheet, type PopupOptions, type Sheet } from '@/utils/popup'

/** A shop that is being bound: what its flow knows, and what leads out of it. */
export interface Binding {
  /** The platform's key, and its name as its tab shows it. */
  tag: string
  name: string
  info: ChannelAuthInfo
  /** Counts a step of the way. */
  report(step?: string): void
  /** Shows a web page, whose end may end the binding. */
  openBrowser(page: PlatformPage): void
  /** A page that explains; without an address nothing happens. */
  openHelp(address?: string): void
  /** Brings the merchant to the people behind the service. */
  contact(): void
}

interface PlatformPage {
  url?: string
  title?: string
  /** The platform whose end address ends the binding. */
  channel?: string
  /** The way back would lead into the platform's own pages. */
  hideBack?: boolean
}

/** A sheet that belongs to its page: it waits while the platform's pages or the printer form lie in front. */
export const openBindingSheet = <Answer>(describe: (sheet: Sheet<Answer>) => PopupOptions) =>
  openSheet<Answer>((sheet) => ({ id: 'page-popup', zIndex: level.sheet, ...describe(sheet) }))
