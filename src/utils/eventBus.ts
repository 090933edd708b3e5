import type { ChatMessage, Conversation, ReadReceipt } from '@/types/im'

/** The events by which pages, stores and the shell tell each other what happened, with their arguments. */
export interface AppEvents {
  appPause: []
  appResume: []
  /** The phone's back key when nothing was open, before the page's own step back. */
  backbutton: []
  /** A link wants to replace the browser page: close it, then run the callback. */
  closeWebview: [done?: () => void]
  /** The browser page goes by itself, perhaps while the user still taps on it. */
  webviewEnded: []
  /** The line below the page has come or gone, perhaps while a finger was on its way there. */
  footMoved: []
  /** New status or order event; the former status, when known. */
  refreshOrder: [status?: string, former?: string]
  /** `id` is the full order id: "e12" and "12" are two orders. */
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
  /** On this phone an online shop was saved, or perhaps bound or unbound. */
  channelAuthFinished: []
  printerSubmit: [printer: Record<string, unknown>]
  /** A dispatch shop, as it is now. */
  shopSaved: [shop: Record<string, unknown>]
  /** The phone has stored a new message ... */
  page_im_receive_im_msg: [message: ChatMessage]
  /** ... of this conversation, whose `msg` it is. */
  page_message_receive_im_msg: [conversation: Conversation]
  receiveReadMsg: [receipt: ReadReceipt]
  /** The service knows that a conversation has been read, up to a message; 0 where the phone keeps none. */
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

  /** Reaches the handlers present now, in order of registration; one that throws does not stop the rest. */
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
