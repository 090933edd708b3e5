import { shallowReactive, type Component } from 'vue'
import { level } from '@/styles/tokens'
import { addLayer, type Layer } from './layers'
import type { LeftBy } from './popup'

type Align = 'left' | 'center' | 'right'
type ButtonStyle = 'primary' | 'default'

/** One dialog on the screen, as `src/components/hosts` draws it. */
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
  /** Called by the close icon. */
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

/** Closes all dialogs as if the user had left them without an answer. */
export function endDialogs() {
  for (const { layer } of dialogs.slice()) layer.leave()
}

export interface ConfirmOptions {
  /** "alert" has no cancel button. */
  type?: 'alert' | ''
  /** Title and message may contain HTML; scripts in them don't run. */
  title?: string
  titleAlign?: Align
  message?: string
  messageAlign?: Align
  /** Shown instead of `message`. */
  body?: Component
  showConfirmBtn?: boolean
  confirmBtnType?: ButtonStyle
  confirmBtnText?: string
  showCancelBtn?: boolean
  cancelBtnType?: ButtonStyle
  cancelBtnText?: string
  /** The dialog belongs to no page, and stays open when another page opens. Alerts stay too. */
  stays?: boolean
}

/**
 * Asks a question. The back key doesn't close it, but opening another page does. Resolves on confirm;
 * otherwise it rejects with how the question was left ("cancel", "close"). Nothing needs to catch that: the
 * handler that awaits the answer simply ends.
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

/**
 * For questions where "no" is an answer too: resolves with true for yes and false for no. Rejects if the page
 * was left or the login has ended.
 */
export const askYesNo = (options: ConfirmOptions) =>
  $confirmNew(options).then(
    () => true,
    (by: LeftBy) => (by === 'cancel' ? false : Promise.reject(by)),
  )

/** Warns after a request that got no answer: the user should first check `what`. With `look`, a button leads there. */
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
  /** Uses the primary colour. By default the confirm button does. */
  active?: boolean
}

export interface DialogOptions {
  type?: 'confirm' | 'alert'
  title?: string
  content?: string
  /** Shown instead of `content`. A function that returns vnodes is drawn again when its state changes. */
  body?: Component
  showClose?: boolean
  maskClosable?: boolean
  /** By default the dialog is above all popups. */
  zIndex?: number
  confirmBtn?: DialogButton
  cancelBtn?: DialogButton
  onConfirm?: () => void
  onCancel?: () => void
  /**
   * The dialog was left without an answer: by the close icon, the mask or the back key, or because another
   * page has opened.
   */
  onClose?: () => void
}

/**
 * A dialog with two actions and a way to close it. The caller shows and hides it, and may show it again; each
 * button closes it. For a yes or no, use `$confirmNew`.
 */
export function $createDialog(options: DialogOptions) {
  const end = (run?: () => void) => () => {
    // The dialog was answered already and is only fading out.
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
 * Asks for one of two actions: resolves with true for the right button and false for the left one. Rejects if
 * the dialog is closed. The type "alert" shows only the right button.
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
