import type { Failure } from '@/types/reply'

/** Adds the order's name to a failure's message. Faults of the client and closed questions stay unchanged. */
export function nameFailure(reason: Failure, order: string): Failure {
  const isTold = !(reason instanceof Error) && reason?.message
  return isTold ? { ...reason, message: `${order}：${reason.message}` } : reason
}
