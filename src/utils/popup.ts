import { shallowReactive, type Component } from 'vue'
import { level } from '@/styles/tokens'
import { addLayer, isOnShow, isStanding, type Layer } from './layers'
import { $toast, endLoading } from './toast'

type Loader = () => Component | Promise<Component | { default: Component }>

export interface PopupButton {
  text: string
  class?: 'primary' | 'default'
  /** Called by a tap on the button. The popup stays open. */
  cb?: () => void
}

export interface PopupOptions {
  /** The id of the element that contains the popup. With "page-popup" it belongs to the page on show. */
  id?: 'app' | 'page-popup'
  /**
   * The content, or a function that loads it when the popup is first shown. It may emit `hide`, `show` and `destroy`.
   */
  component: Component | Loader
  /** Props of the content. `buttons` are also shown in the footer. */
  options?: Record<string, unknown> & { buttons?: PopupButton[] }
  /** Handlers for the content's events, which it must declare in `emits`. */
  events?: Record<string, (...args: never[]) => void>
  /** Unknown values mean "center". */
  position?: 'center' | 'bottom' | 'top' | 'left' | 'right' | 'notify-top' | (string & {})
  showHeader?: boolean
  /** May contain HTML; scripts in it don't run. */
  title?: string
  titleCenter?: boolean
  /** Shows a close icon in the header. Like a tap on the mask it works only with `closeOnClickOverlay`. */
  showClose?: boolean
  headerComponent?: Loader
  showFooter?: boolean
  footerComponent?: Loader
  overlay?: boolean
  closeOnClickOverlay?: boolean
  closeOnTouchmove?: boolean
  /** False: the popup must be answered. While it is open, the phone's back key does nothing. */
  closeOnBack?: boolean
  /** The popup belongs to no page, but to the root view (`src/shell`), and stays when another page opens. */
  stays?: boolean
  /** Called before the mask, the close icon or the back key closes the popup. If it rejects, the popup stays open. */
  beforeClose?: () => Promise<unknown>
  onClosed?: () => void
  /** The popup has closed, in whatever way. */
  onEnd?: () => void
  autoClose?: boolean
  /** Seconds until the automatic close. */
  duration?: number | string
  zIndex?: number
  radius?: string
  background?: string
}

export interface PopupObject<Content = Record<string, unknown>> {
  /**
   * What the content component exposes, while it is on the screen. If it has `stepBack`, the phone's back key
   * calls that first, and closes the popup only once it answers false. If it has `holds`, that is asked whenever the
   * user closes the popup, and true keeps it open.
   */
  content: Content | null
  show(): void
  /** Hides the popup and deletes its content; `show` creates it again. */
  hide(): void
  /** Ends the popup without `onClosed`. */
  destroy(): void
  /** Ends the popup and runs `onClosed`. */
  closed(): void
}

/** One popup, as `src/components/hosts` draws it. */
export interface PopupRecord extends PopupObject {
  key: number
  options: PopupOptions
  container: Element
  layer: Layer
  isShown: boolean
  isEnded: boolean
  component?: Component
  header?: Component
  footer?: Component
}

interface Guards {
  holds?(): boolean
  stepBack?(): boolean
}
/** Whether the popup's content wants it to stay open, such as while it sends something. */
export const isHeld = ({ content }: PopupObject) => !!(content as Guards | null)?.holds?.()

/** Milliseconds of the slide with which a popup opens and closes. */
export const SLIDE_MS = 300

export const popups = shallowReactive<PopupRecord[]>([])
let made = 0

async function load(loader: Loader): Promise<Component> {
  const part = await loader()
  return 'default' in part ? (part.default as Component) : part
}

function create(options: PopupOptions): PopupRecord {
  const id = options.id || 'app'
  // While one page slides over another, both are in the document. The later one is the new page, unless it is in a
  // popup that is closing.
  const container = [...document.querySelectorAll(`[id="${id}"]`)]
    .filter((place) => !place.closest('.popup-leave-active'))
    .at(-1)
  if (!container) throw new Error(`No element "${id}" to hold the popup`)

  let timer: ReturnType<typeof setTimeout> | undefined
  let isLoading = false

  async function loadParts() {
    const { component, headerComponent, footerComponent } = options
    if (typeof component !== 'function') popup.component = component
    isLoading = true
    try {
      if (headerComponent) popup.header = await load(headerComponent)
      if (footerComponent) popup.footer = await load(footerComponent)
      popup.component ??= await load(component as Loader)
    } catch (error) {
      if (popup.isEnded) return
      reportError(error)
      $toast('页面加载失败，请重试')
      popup.closed()
    }
    isLoading = false
  }

  function onBack() {
    if (options.closeOnBack === false || isHeld(popup)) return
    if ((popup.content as Guards | null)?.stepBack?.()) return
    if (options.beforeClose) void options.beforeClose().then(popup.closed, () => {})
    else popup.closed()
  }

  const isBanner = options.position === 'notify-top'
  let leaveStack = () => {}
  function joinStack() {
    leaveStack()
    // Banners aren't closed by the back key: the page below can be used, and left.
    if (popup.isShown && !isBanner) leaveStack = addLayer(popup.layer)
  }

  function disappear() {
    // The popup's request may take long: its loading mask must not cover the page below. If the popup waits behind
    // another page, the mask is that page's.
    if (popup.isShown && !isBanner && !options.stays && isOnShow(popup.layer)) endLoading()
    popup.isShown = false
  }

  const popup: PopupRecord = shallowReactive<PopupRecord>({
    key: ++made,
    options: { zIndex: level.popup, ...options },
    container,
    layer: {
      zIndex: options.zIndex ?? level.popup,
      isPopup: !options.stays,
      stays: options.stays,
      back: onBack,
      leave: () => popup.closed(),
      // A popup inside a page stays open, but hidden, while the page is behind another one.
      isOnShow: id === 'app' ? undefined : () => isStanding(container),
    },
    content: null,
    isShown: false,
    isEnded: false,
    show() {
      if (popup.isEnded) return
      popup.isShown = true
      joinStack()
      if (!popup.component && !isLoading) void loadParts()
    },
    hide() {
      disappear()
      joinStack()
    },
    destroy() {
      if (popup.isEnded) return
      popup.isEnded = true
      clearTimeout(timer)
      leaveStack()
      const remove = () => {
        const at = popups.indexOf(popup)
        if (at >= 0) popups.splice(at, 1)
      }
      if (popup.isShown) setTimeout(remove, SLIDE_MS)
      else remove()
      disappear()
      options.onEnd?.()
    },
    closed() {
      if (popup.isEnded) return
      popup.destroy()
      options.onClosed?.()
    },
  })

  popups.push(popup)
  if (options.autoClose) timer = setTimeout(popup.closed, Number(options.duration ?? 3) * 1000)
  return popup
}

export const Popup = {
  /** Creates a popup, still hidden: `Popup.new({ component, options, events, position: 'bottom' }).show()`. */
  new: <Content = Record<string, unknown>>(options: PopupOptions) =>
    create(options) as PopupObject<unknown> as PopupObject<Content>,
}

/** Ends all popups, or those inside an element, without `onClosed`. */
export function endPopups(inside?: Element | null) {
  const ending = popups.filter((popup) => !inside || inside.contains(popup.container))
  for (const popup of ending) popup.destroy()
}

/**
 * How a question was left without an answer: by its button "取消" ("cancel"), by a button that leads elsewhere
 * ("manual"), or in another way.
 */
export type LeftBy = 'cancel' | 'manual' | 'close'

export interface Sheet<Answer> {
  /** Resolves `openSheet` with the answer and closes the sheet. */
  answer(value: Answer): void
  /** Resolves `openSheet`, but the sheet stays open until `close`. */
  hand(value: Answer): void
  close(by?: LeftBy): void
  /** What the content component exposes. */
  content<Content>(): Content | null
}

/**
 * Asks for one thing in a sheet:
 *   `await openSheet<number>((sheet) => ({ title, component, events: { chosen: sheet.answer } }))`
 * If the user leaves without an answer, it rejects with how the sheet was left. Nothing needs to catch that:
 * the handler that awaits the answer simply ends.
 */
export const openSheet = <Answer>(describe: (sheet: Sheet<Answer>) => PopupOptions) =>
  new Promise<Answer>((resolve, reject) => {
    let leftBy: LeftBy = 'close'
    const sheet: Sheet<Answer> = {
      answer(value) {
        resolve(value)
        popup.destroy()
      },
      hand: resolve,
      close(by = 'close') {
        leftBy = by
        popup.destroy()
      },
      content: <Content>() => popup.content as Content | null,
    }
    const options = describe(sheet)
    const popup: PopupObject = Popup.new({
      position: 'bottom',
      showHeader: true,
      showClose: true,
      closeOnClickOverlay: true,
      zIndex: level.dialog,
      ...options,
      onEnd() {
        options.onEnd?.()
        reject(leftBy)
      },
    })
    popup.show()
  })
