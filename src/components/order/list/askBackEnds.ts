import type { Failure } from '@/types/reply'
import type { BackEnd } from './orderPages'

/** Milliseconds that the first back end's answer waits for the second one's, so that both are shown together. */
const PATIENCE = 3000
/** Milliseconds after which the user is told that orders are missing, even if no back end has answered. */
const LIMIT = 15_000

const after = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

export interface Answers<T> {
  came: Partial<Record<BackEnd, T>>
  /** The back ends that failed, or haven't answered yet. */
  missing: BackEnd[]
  /** Why a back end failed, in the service's words. */
  message: string
}

/**
 * Sends a request to several back ends at the same time, and calls `take` when all have answered. If one
 * takes too long, `take` gets the other's answer first, and both once they are there.
 */
export async function askBackEnds<T>(
  asked: BackEnd[],
  ask: (backEnd: BackEnd) => Promise<T>,
  take: (answers: Answers<T>) => void,
) {
  const came: Answers<T>['came'] = {}
  let message = ''
  let open = asked.length
  const answers = asked.map(async (backEnd) => {
    came[backEnd] = await ask(backEnd)
  })
  const all = Promise.all(
    answers.map((answer) =>
      answer.catch((error: Failure) => void (message = error.message || message)).finally(() => open--),
    ),
  )
  const report = () => take({ came, missing: asked.filter((backEnd) => !came[backEnd]), message })

  const some = Promise.any(answers).then(
    () => after(PATIENCE),
    () => all,
  )
  await Promise.race([all, some, after(LIMIT)])
  report()
  if (open) void all.then(report)
}
