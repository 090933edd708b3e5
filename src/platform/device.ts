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

/** 32 hex digits under a key: made once, they tell this browser from others. */
export function lastingId(key: string) {
  const stored = localStorage(key)
  if (stored) return stored
  const bytes = crypto.getRandomValues(new Uint8Array(16))
  const id = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')
  localStorage(key, id)
  return id
}

/** Everything that is no iPhone or iPad counts as Android: the client knows these two. */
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
