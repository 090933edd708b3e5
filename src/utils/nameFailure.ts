import type { Failure } from '@/types/reply'

/** Puts before a failure's message what has failed. Faults of the client and closed questions stay unchanged. */
export function nameFailure(reason: Failure, what: string): Failure {
  const isTold = !(reason instanceof Error) && reason?.message
  return isTold ? { ...reason, message: `${what}：${reason.message}` } : reason
}
