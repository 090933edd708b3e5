import { shallowReactive, type Component } from 'vue'
import { level } from '@/styles/tokens'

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
}

export const dialogs = shallowReactive<DialogBox[]>([])
let made = 0

function remove(box: DialogBox) {
  const at = dialogs.indexOf(box)
  if (at >= 0) dialogs.splice(at, 1)
}

/** Takes all boxes away; their questions stay unanswered. */
export const endDialogs = () => void dialogs.splice(0)

export interface ConfirmOptions {
  /** "alert" has no cancel button. */
  type?: 'alert' | ''
  /** Title and message may hold markup; nothing in them runs. */
  title?: string
  titleAlign?: Align
  message?: string
  messageAlign?: Align
  showConfirmBtn?: boolean
  confirmBtnType?: ButtonStyle
  confirmBtnText?: string
  showCancelBtn?: boolean
  cancelBtnType?: ButtonStyle
  cancelBtnText?: string
}

/** Asks one question. Resolves on confirm, rejects without a reason on cancel: always handle the rejection. */
export function $confirmNew(options: ConfirmOptions): Promise<void> {
  const type = options.type ?? ''
  return new Promise((resolve, reject) => {
    const answer = (settle: () => void) => () => {
      settle()
      remove(box)
    }
    const buttons: DialogBox['buttons'] = []
    if ((options.showCancelBtn ?? true) && type !== 'alert') {
      const style = options.cancelBtnType ?? 'default'
      buttons.push({ text: options.cancelBtnText ?? '取消', style, tap: answer(reject) })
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
      showClose: false,
      zIndex: level.confirm,
      buttons,
      close() {},
      tapMask() {},
    }
    dialogs.push(box)
  })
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
  /** The close icon or the mask was tapped. */
  onClose?: () => void
}

/** A dialog that its caller shows, hides and may show again. Each button closes it. */
export function $createDialog(options: DialogOptions) {
  const end = (run?: () => void) => () => {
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
  }
  if (options.type === 'confirm') {
    box.buttons.unshift(button(options.cancelBtn ?? {}, '取消', false, options.onCancel))
  }
  const dialog = {
    show() {
      if (!dialogs.includes(box)) dialogs.push(box)
      return dialog
    },
    hide: () => remove(box),
  }
  return dialog
}
