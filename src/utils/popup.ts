import { shallowReactive, type Component } from 'vue'
import { level } from '@/styles/tokens'
import { addLayer, isStanding, type Layer } from './layers'
import { $loading, $toast } from './toast'

type Loader = () => Component | Promise<Component | { default: Component }>

export interface PopupButton {
  text: string
  class?: 'primary' | 'default'
  /** Runs on a tap, which does not close the popup. */
  cb?: () => void
}

export interface PopupOptions {
  /** Id of the element that receives the popup: "page-popup" ties it to the page on screen. */
  id?: 'app' | 'page-popup'
  /** The content, or a function that loads it on first show. It may emit `hide`, `show` and `destroy`. */
  component: Component | Loader
  /** Props of the content; `buttons` also feeds the footer. */
  options?: Record<string, unknown> & { buttons?: PopupButton[] }
  /** Handlers for the events of the content, which declares them in its `emits`. */
  events?: Record<string, (...args: never[]) => void>
  /** An unknown position means "center". */
  position?: 'center' | 'bottom' | 'top' | 'left' | 'right' | 'notify-top' | (string & {})
  showHeader?: boolean
  /** May hold markup; nothing in it runs. */
  title?: string
  titleCenter?: boolean
  /** A close icon in the header. Like a tap on the mask it closes only with `closeOnClickOverlay`. */
  showClose?: boolean
  headerComponent?: Loader
  showFooter?: boolean
  footerComponent?: Loader
  overlay?: boolean
  closeOnClickOverlay?: boolean
  closeOnTouchmove?: boolean
  /** False: it must be answered, and while it is open the phone's back key does nothing. */
  closeOnBack?: boolean
  /** Belongs to the shell: stays when another page comes. */
  stays?: boolean
  /** Asked before the mask, the close icon or the back key closes; a rejection keeps the popup open. */
  beforeClose?: () => Promise<unknown>
  onClosed?: () => void
  /** It has ended, in whatever way. */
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
   * What the content component exposes, while it is on screen. With `stepBack` the phone's back key first goes back
   * inside the content, as long as that answers true.
   */
  content: Content | null
  show(): void
  /** Discards the content; `show` starts it anew. */
  hide(): void
  /** Ends the popup without `onClosed`. */
  destroy(): void
  /** Ends the popup and runs `onClosed`. */
  closed(): void
}

/** One popup, as the host in the root view draws it. */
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

interface StepBack {
  stepBack?(): boolean
}

/** Length of the slide with which the box enters and leaves. */
export const SLIDE_MS = 300

export const popups = shallowReactive<PopupRecord[]>([])
let made = 0

async function load(loader: Loader): Promise<Component> {
  const part = await loader()
  return 'default' in part ? (part.default as Component) : part
}

function create(options: PopupOptions): PopupRecord {
  const id = options.id || 'app'
  // While one page slides over another both are there: the later one is the new page, unless it is a drawer that leaves.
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

  function leave() {
    popup.closed()
    // What it waits for may hang: the page beneath must not stay covered.
    $loading.close()
  }

  function onBack() {
    if (options.closeOnBack === false || (popup.content as StepBack | null)?.stepBack?.()) return
    if (options.beforeClose) void options.beforeClose().then(leave, () => {})
    else leave()
  }

  let leaveStack = () => {}
  function joinStack() {
    leaveStack()
    // Banners let the page under them be used, and left.
    if (popup.isShown && options.position !== 'notify-top') leaveStack = addLayer(popup.layer)
  }

  const popup: PopupRecord = shallowReactive<PopupRecord>({
    key: ++made,
    options: { zIndex: level.popup, ...options },
    container,
    layer: {
      zIndex: options.zIndex ?? level.popup,
      stays: options.stays,
      back: onBack,
      leave: () => popup.closed(),
      // It waits with a page in the page cache, or behind another one, and comes back with it.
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
      popup.isShown = false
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
      popup.isShown = false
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
  /** Makes a hidden popup: `Popup.new({ component, options, events, position: 'bottom' }).show()`. */
  new: <Content = Record<string, unknown>>(options: PopupOptions) =>
    create(options) as PopupObject<unknown> as PopupObject<Content>,
}

/** Ends all popups, or those inside an element, without `onClosed`. */
export function endPopups(inside?: Element | null) {
  const ending = popups.filter((popup) => !inside || inside.contains(popup.container))
  for (const popup of ending) popup.destroy()
}

/** How a question was left without an answer: by its button "取消", by one that leads elsewhere, or otherwise. */
export type LeftBy = 'cancel' | 'manual' | 'close'

export interface Sheet<Answer> {
  /** Answers and closes. */
  answer(value: Answer): void
  /** Answers and stays; only `close` ends it then. */
  hand(value: Answer): void
  close(by?: LeftBy): void
  /** What the content exposes. */
  content<Content>(): Content | null
}

/**
 * Asks for one thing in a sheet:
 * `await openSheet<number>((sheet) => ({ title, component, events: { chosen: sheet.answer } }))`.
 * Left without an answer, by whatever way, it rejects with how. Nobody needs to be told of that, and the handler that
 * waits for the answer ends there.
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
