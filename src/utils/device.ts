import { Config } from '@/config'
import { platform } from '@/platform'
import { $confirmNew } from './dialog'
import { $toast } from './toast'

/** Copies a text to the clipboard, then runs `done`. */
export async function copy(text: string | number, done?: () => void) {
  try {
    await platform.system.copy(String(text))
  } catch {
    return $toast('复制失败')
  }
  done?.()
}

export async function paste(done: (text: string) => void) {
  done(await platform.system.paste())
}

/** Runs `open`. If the user has denied the camera, a dialog tells where to allow it instead. */
export async function checkCamera(open: () => void) {
  // Android asks the user itself when the camera opens.
  if (!Config.device.isIOS || (await platform.system.permission('CAMERA')) !== 'denied') return open()
  const message = '无法获取相机权限，请前往“设置>隐私>相机”中开启'
  void $confirmNew({ type: 'alert', title: '提示', titleAlign: 'center', message })
}

export function isTablet() {
  const agent = navigator.userAgent.toLowerCase()
  return (
    /ipad|tablet|playbook|silk|kindle/.test(agent) || (agent.includes('android') && !agent.includes('mobile'))
  )
}

const alphabet = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz'

const random = (length: number, radix: number) =>
  Array.from(crypto.getRandomValues(new Uint8Array(length)), (byte) => alphabet[byte % radix]).join('')

/** A random text of this length. Without a length, a UUID of version 4 in upper case. */
export function uuid(length?: number, radix = alphabet.length) {
  if (length) return random(length, radix)
  // Not `crypto.randomUUID`: it is missing on pages without https, such as a development server that a phone opens.
  const variant = '89AB'[Number.parseInt(random(1, 16), 16) % 4]
  return [random(8, 16), random(4, 16), `4${random(3, 16)}`, variant + random(3, 16), random(12, 16)].join(
    '-',
  )
}

/** Calls a number. The digits after the first "_" or "-" are an extension, dialled after a pause. */
export function dial(number?: string | number) {
  if (number) platform.system.dial(String(number).replace('_', ',').replace('-', ','))
}

/** The facts about the phone that are sent when someone signs in. */
export function loginDevice() {
  const { osVendor, osName, vendor, model, language } = platform.runtime.device
  return {
    cid: platform.push.clientId,
    alias: `${osVendor} ${osName}`,
    type: `${vendor} ${model}`,
    lang: language,
    ip: '',
  }
}
