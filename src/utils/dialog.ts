import { shallowReactive, type Component } from 'vue'
import { level } from '@/styles/tokens'
import { addLayer, type Layer } from './layers'
import type { LeftBy } from './popup'

type Align = 'left' | 'center' | 'right'
type ButtonStyle = 'primary' | 'default'

/** One box on screen, as the host in the root view draws it. */
export interface DialogBox {
  key: number
  type: string
  title: string
  titleAlign: Align
  message: string
  messageAlign: Align
  body?: Component
  showClose: boolean
  zIndex: number
  buttons: { text: string; style: ButtonStyle; tap: () => void }[]
  /** The close icon. */
  close: () => void
  tapMask: () => void
  layer: Layer
}

export const dialogs = shallowReactive<DialogBox[]>([])
const leaveStack = new WeakMap<DialogBox, () => void>()
let made = 0

function add(box: DialogBox) {
  if (dialogs.includes(box)) return
  dialogs.push(box)
  leaveStack.set(box, addLayer(box.layer))
}

function remove(box: DialogBox) {
  const at = dialogs.indexOf(box)
  if (at >= 0) dialogs.splice(at, 1)
  leaveStack.get(box)?.()
}

/** Takes all boxes away, as left without an answer. */
export function endDialogs() {
  for (const { layer } of dialogs.slice()) layer.leave()
}

export interface ConfirmOptions {
  /** "alert" has no cancel button. */
  type?: 'alert' | ''
  /** Title and message may hold markup; nothing in them runs. */
  title?: string
  titleAlign?: Align
  message?: string
  messageAlign?: Align
  /** Drawn in place of `message`. */
  body?: Component
  showConfirmBtn?: boolean
  confirmBtnType?: ButtonStyle
  confirmBtnText?: string
  showCancelBtn?: boolean
  cancelBtnType?: ButtonStyle
  cancelBtnText?: string
  /** No page asks it: it stays when another page comes, as an alert does. */
  stays?: boolean
}

/**
 * Asks one question, which the back key doesn't take away, but another page does. Resolves on confirm. Otherwise it rejects
 * with how it was left ("cancel", "close"): nobody needs to be told, and the handler ends there.
 */
export function $confirmNew(options: ConfirmOptions): Promise<void> {
  const type = options.type ?? ''
  return new Promise((resolve, reject) => {
    const answer = (settle: () => void) => () => {
      settle()
      remove(box)
    }
    const left = (by: LeftBy) => answer(() => reject(by))
    const buttons: DialogBox['buttons'] = []
    if ((options.showCancelBtn ?? true) && type !== 'alert') {
      const style = options.cancelBtnType ?? 'default'
      buttons.push({ text: options.cancelBtnText ?? '取消', style, tap: left('cancel') })
    }
    if (options.showConfirmBtn ?? true) {
      const style = options.confirmBtnType ?? 'primary'
      buttons.push({ text: options.confirmBtnText ?? '确定', style, tap: answer(resolve) })
    }
    const box: DialogBox = {
      key: ++made,
      type,
      title: options.title ?? '',
      titleAlign: options.titleAlign ?? 'left',
      message: options.message ?? '',
      messageAlign: options.messageAlign ?? 'left',
      body: options.body,
      showClose: false,
      zIndex: level.confirm,
      buttons,
      close() {},
      tapMask() {},
      layer: {
        zIndex: level.confirm,
        stays: options.stays ?? type === 'alert',
        back() {},
        leave: left('close'),
      },
    }
    add(box)
  })
}

/** Where "no" leads on as well: answers whether it was a yes. Rejects when the page was left, or the login has ended. */
export const askYesNo = (options: ConfirmOptions) =>
  $confirmNew(options).then(
    () => true,
    (by: LeftBy) => (by === 'cancel' ? false : Promise.reject(by)),
  )

/** For a request that had no answer: what is to be looked at before it is sent again, and perhaps the way there. */
export async function warnOfUnanswered(what: string, look?: () => unknown) {
  await $confirmNew({
    type: look ? '' : 'alert',
    title: '操作可能已生效',
    message: `没有收到服务器的回复，请先核对${what}，再决定是否重试`,
    confirmBtnText: look ? '去核对' : '我知道了',
    cancelBtnText: '我知道了',
    stays: true,
  })
  look?.()
}

export interface DialogButton {
  text?: string
  /** Drawn in the primary colour; by default the confirm button is. */
  active?: boolean
}

export interface DialogOptions {
  type?: 'confirm' | 'alert'
  title?: string
  content?: string
  /** Drawn in place of `content`; a function that answers vnodes redraws as its state changes. */
  body?: Component
  showClose?: boolean
  maskClosable?: boolean
  /** Without it the dialog lies above all popups. */
  zIndex?: number
  confirmBtn?: DialogButton
  cancelBtn?: DialogButton
  onConfirm?: () => void
  onCancel?: () => void
  /** Left without an answer: by the close icon, the mask, the back key, or because its page has changed. */
  onClose?: () => void
}

/**
 * A question with two actions and a way out. Its caller shows it, hides it and may show it again; each button closes
 * it. For a yes or no there is `$confirmNew`.
 */
export function $createDialog(options: DialogOptions) {
  const end = (run?: () => void) => () => {
    // A box that still fades away has been answered.
    if (!dialogs.includes(box)) return
    remove(box)
    run?.()
  }
  const button = ({ text, active }: DialogButton, fallback: string, isActive: boolean, run?: () => void) => ({
    text: text ?? fallback,
    style: ((active ?? isActive) ? 'primary' : 'default') as ButtonStyle,
    tap: end(run),
  })
  const box: DialogBox = {
    key: ++made,
    type: options.type ?? 'alert',
    title: options.title ?? '',
    titleAlign: 'center',
    message: options.content ?? '',
    messageAlign: 'center',
    body: options.body,
    showClose: options.showClose ?? false,
    zIndex: options.zIndex ?? level.top,
    buttons: [button(options.confirmBtn ?? {}, '确定', !options.cancelBtn?.active, options.onConfirm)],
    close: end(options.onClose),
    tapMask: options.maskClosable ? end(options.onClose) : () => {},
    layer: { zIndex: options.zIndex ?? level.top, leave: end(options.onClose) },
  }
  if (options.type === 'confirm') {
    box.buttons.unshift(button(options.cancelBtn ?? {}, '取消', false, options.onCancel))
  }
  const dialog = {
    show() {
      add(box)
      return dialog
    },
    hide: () => remove(box),
  }
  return dialog
}

/**
 * Asks for one of two actions, with a way out: answers whether it was the right one. Rejects when it is left. The type
 * "alert" offers the right one alone.
 */
export const askEither = (options: Omit<DialogOptions, 'onConfirm' | 'onCancel' | 'onClose'>) =>
  new Promise<boolean>((resolve, reject) => {
    $createDialog({
      type: 'confirm',
      showClose: true,
      zIndex: level.dialog,
      ...options,
      onConfirm: () => resolve(true),
      onCancel: () => resolve(false),
      onClose: () => reject('close'),
    }).show()
  })
