import type { Courier } from '@/types/courier'
import { getQueryVariable } from '@/utils/link'

/** Providers whose couriers show a code that is nothing but their id. */
const plainCodes = ['caosong', 'uupt', 'dada', 'dadac', 'dadaz']

function tokenOf(text: string): string {
  try {
    return String(JSON.parse(text).token ?? '')
  } catch {
    return ''
  }
}

/** What a scanned code says about a provider's courier; empty when it is none. */
export const courierCode = (tag: string, text: string) =>
  plainCodes.includes(tag) ? text : getQueryVariable(text, 'CUIDCode') || tokenOf(text)

/** A courier of whom only the code is known. */
export const scannedCourier = (code: string): Courier => ({ id: code, name: '已指定骑手', phone: '' })
