import type { Failure } from '@/types/reply'
import type { BackEnd } from './orderPages'

/** So long, in milliseconds, one back end may hold up what the other has sent: a slow line is slow for both. */
const PATIENCE = 3000
/** And so long may a slow line leave the user without any answer. */
const LIMIT = 15_000

const after = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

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
