import type { Failure } from '@/types/reply'

/** Says which order something failed for. A fault of the client, and a question that was left, stay what they are. */
export function nameFailure(reason: Failure, order: string): Failure {
  const isTold = !(reason instanceof Error) && reason?.message
  return isTold ? { ...reason, message: `${order}：${reason.message}` } : reason
}
