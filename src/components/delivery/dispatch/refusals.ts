import type { Reply } from '@/types/reply'
import { $confirmNew } from '@/utils/dialog'

/** Why a courier company took no order, although the service reports success. `error_tips` may contain HTML. */
export interface Refusal {
  code?: number | string
  error_tips?: string
  message?: string
}

export function refusalIn({ data }: Reply<Refusal>) {
  return data?.code && data.error_tips ? data : undefined
}

export function showRefusal({ message, error_tips }: Refusal) {
  void $confirmNew({ type: 'alert', title: message, message: error_tips, confirmBtnText: '我知道了' })
}
