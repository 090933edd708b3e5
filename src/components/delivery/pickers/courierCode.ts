import type { Courier } from '@/types/courier'
import { getQueryVariable } from '@/utils/link'

/** Tags of courier companies whose couriers show a code that holds only their id. */
const plainCodes = ['caosong', 'uupt', 'dada', 'dadac', 'dadaz']

function tokenOf(text: string): string {
  try {
    return String(JSON.parse(text).token ?? '')
  } catch {
    return ''
  }
}

/** The courier's id from a scanned code; empty if it isn't a courier's code. */
export const courierCode = (tag: string, text: string) =>
  plainCodes.includes(tag) ? text : getQueryVariable(text, 'CUIDCode') || tokenOf(text)

/** A courier of whom only the scanned code is known. */
export const scannedCourier = (code: string): Courier => ({ id: code, name: '已指定骑手', phone: '' })
