import type { Failure } from '@/types/reply'
import type { BackEnd } from './orderPages'

/** So long, in milliseconds, one back end may hold up what the other has sent. */
const PATIENCE = 3000

export interface Answers<T> {
  came: Partial<Record<BackEnd, T>>
  /** Which failed, or have not answered yet. */
  missing: BackEnd[]
  /** Why, in the service's words. */
  message: string
}

/**
 * Asks back ends at the same time and hands over their answers when the last is in. If one takes too long, `take`
 * gets the other's first, and both when they are there.
 */
export async function askBackEnds<T>(
  asked: BackEnd[],
  ask: (backEnd: BackEnd) => Promise<T>,
  take: (answers: Answers<T>) => void,
) {
  const came: Answers<T>['came'] = {}
  let message = ''
  const answer = async (backEnd: BackEnd) => {
    try {
      came[backEnd] = await ask(backEnd)
    } catch (error) {
      message = (error as Failure).message || message
    }
  }
  const report = () => take({ came, missing: asked.filter((backEnd) => !came[backEnd]), message })
  const all = Promise.all(asked.map(answer))

  let timer: ReturnType<typeof setTimeout>
  const isLate = await Promise.race([
    all.then(() => false),
    new Promise<true>((resolve) => (timer = setTimeout(resolve, PATIENCE, true))),
  ])
  clearTimeout(timer!)
  report()
  if (isLate) void all.then(report)
}
