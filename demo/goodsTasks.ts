import { seconds, stamp } from './time'
import { wait } from './logistics'
import type { Call } from './service'

/** A piece of work on many goods, as the task centre tells of it. */
export interface DemoTask {
  ctime: string
  /** 1: runs, with `progress`; 2: done; 3: waits or runs; 4: failed. */
  status: 1 | 2 | 3 | 4
  progress: number
  title: string
  description: string
  operator: string
  /** What came of it; empty: nothing to tell. */
  result: string
}

const seedTasks = (): DemoTask[] => []
/** The newest first. */
export const tasksOf = (merchant: Call['merchant']) => merchant.part(seedTasks)

/** The Unix time that a phone has written as "05-08 14:35", or "0" for now: without a year, so it is the next such day. */
export function timeOf(times = '0') {
  const now = seconds()
  const [, month, day, hour, minute] = /^(\d\d)-(\d\d)\s(\d\d):(\d\d)$/.exec(times)?.map(Number) ?? []
  if (!month || !day) return now
  const date = new Date(now * 1000)
  date.setHours(hour!, minute, 0, 0)
  date.setMonth(month - 1, day)
  // A day that lies months back is one of the next year.
  if (now - date.getTime() / 1000 > 180 * 86_400) date.setFullYear(date.getFullYear() + 1)
  return Math.max(date.getTime() / 1000, now)
}

interface Work {
  title: string
  description: string
  /** Unix seconds. */
  at?: number
  /** Does it, and tells what could not be done. */
  run: () => string[]
}

/** Work that is done by and by, while the phone goes on. */
export function startTask(
  { merchant, account }: Pick<Call, 'merchant' | 'account'>,
  { title, description, at = 0, run }: Work,
) {
  const task: DemoTask = {
    ctime: stamp(seconds()),
    status: 3,
    progress: 0,
    title,
    description,
    operator: account.real_name || account.account_name || '',
    result: '',
  }
  tasksOf(merchant).unshift(task)
  const minutes = Math.max((at - seconds()) / 60, 0.02)
  void wait(merchant, minutes).then(() => {
    const failures = run()
    task.status = failures.length ? 4 : 2
    task.result = failures.join('；')
  })
}
