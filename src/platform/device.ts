import { localStorage } from '@/utils/storage'

export interface Device {
  uuid: string
  vendor: string
  model: string
  imsi: string
  osName: 'Android' | 'iOS'
  osVendor: string
  osVersion: string
  language: string
}

/** A random id of 32 hex digits that identifies this browser. It is made once and then stored under `key`. */
export function lastingId(key: string) {
  const stored = localStorage(key)
  if (stored) return stored
  const bytes = crypto.getRandomValues(new Uint8Array(16))
  const id = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')
  localStorage(key, id)
  return id
}

/** Every device other than an iPhone or iPad counts as Android: the client knows only these two. */
export function readDevice({
  userAgent,
  language,
  maxTouchPoints,
}: Pick<Navigator, 'userAgent' | 'language' | 'maxTouchPoints'>): Device {
  const isIOS = /iPhone|iPad|iPod/.test(userAgent) || (userAgent.includes('Macintosh') && maxTouchPoints > 1)
  const model = /Android [^;)]*; ([^;)]+?)(?: Build|[;)])/.exec(userAgent) ?? /\(([^;)]+)/.exec(userAgent)
  const version = /(?:Android|iPhone OS|CPU OS) ([\d._]+)/.exec(userAgent)
  return {
    uuid: lastingId('deviceId'),
    vendor: '',
    model: model?.[1] ?? '',
    imsi: '',
    osName: isIOS ? 'iOS' : 'Android',
    osVendor: isIOS ? 'Apple' : 'Google',
    osVersion: version?.[1].replaceAll('_', '.') ?? '',
    language,
  }
}
