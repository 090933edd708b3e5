import type { ChatMessage, Conversation, ReadReceipt } from '@/types/im'

/**
 * The events with which pages, stores and the root view (`src/shell`) tell each other what has happened, with their
 * arguments.
 */
export interface AppEvents {
  appPause: []
  appResume: []
  /** The phone's back key was pressed with nothing open. Only the browser page (`/webview`) listens to this. */
  backbutton: []
  /** A link is about to replace the browser page: close it, then run the callback. */
  closeWebview: [done?: () => void]
  /** The browser page is closing by itself, perhaps while the user still taps on it. */
  webviewEnded: []
  /** The line with tips below the page (`TipsBar`) has appeared or gone, perhaps just before a tap there. */
  footMoved: []
  /** An order is new or has another status. `former` is its old status, if known. */
  refreshOrder: [status?: string, former?: string]
  /**
   * An order was changed on this phone; without `order`, several were. `id` keeps the "e" of the second back end: "e12"
   * and "12" are two orders.
   */
  resetOrder: [order?: { id?: string; tag?: string }]
  transferOrder: [transfer: { number?: number; msg?: string }]
  refreshOrderTabs: []
  initMessage: []
  protocol: [text: string]
  updateSetting: [setting: Record<string, unknown>]
  updateMenu: []
  loginSwitch: []
  update_picker_order: [message: unknown]
  channelBindSuccess: []
  /** An online shop was saved on this phone, or perhaps bound or unbound. */
  channelAuthFinished: []
  printerSubmit: [printer: Record<string, unknown>]
  /** A dispatch shop was saved; `shop` is its new record. */
  shopSaved: [shop: Record<string, unknown>]
  /** A dispatch shop was deleted on this phone. */
  shopDeleted: [id: number | string]
  /** A new chat message was stored on the phone. */
  page_im_receive_im_msg: [message: ChatMessage]
  /** Sent along with the event above: the message's conversation, which has the message as its `msg`. */
  page_message_receive_im_msg: [conversation: Conversation]
  receiveReadMsg: [receipt: ReadReceipt]
  /**
   * A conversation was marked as read on the service, up to the message `last`; 0 if the phone has none of
   * its messages.
   */
  conversationRead: [conversationId: number, last: number]
  /** A conversation was pinned or unpinned. */
  setTop: [conversationId: number, isTop: 0 | 1]
}

type Handler<E extends keyof AppEvents> = (...args: AppEvents[E]) => void

const handlers = new Map<keyof AppEvents, Handler<never>[]>()

export const eventBus = {
  $on<E extends keyof AppEvents>(name: E, run: Handler<E>) {
    handlers.set(name, [...(handlers.get(name) ?? []), run as Handler<never>])
  },

  $off<E extends keyof AppEvents>(name: E, run: Handler<E>) {
    const left = [...(handlers.get(name) ?? [])]
    const at = left.indexOf(run as Handler<never>)
    if (at >= 0) left.splice(at, 1)
    handlers.set(name, left)
  },

  /** Calls the handlers in the order in which they were added. If one throws, the others still run. */
  $emit<E extends keyof AppEvents>(name: E, ...args: AppEvents[E]) {
    for (const run of handlers.get(name) ?? []) {
      try {
        ;(run as Handler<E>)(...args)
      } catch (error) {
        reportError(error)
      }
    }
  },
}
