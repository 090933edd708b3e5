import type { GoodsTask } from '@/types/goods'
import { seconds, stamp, wait } from './time'
import { found, Refusal } from './reply'
import type { Call } from './service'

type DemoTask = GoodsTask & Required<Pick<GoodsTask, 'progress' | 'result'>>

/** Tasks of the last weeks: title, description, and what has failed. */
const former = [
  ['同步商品', '12个商品同步到6家店铺', ''],
  ['批量改价', '3家店铺的全部商品涨价5%', ''],
  ['同步商品', '86个商品同步到2家店铺', '2项失败：“【新年】曲奇礼盒”已被总部锁定；“栗子蒙布朗”已删除'],
  ['导入商品', '导入1家店铺的商品', ''],
  ['结束活动', '芒果千层蛋糕 6寸', ''],
]

function seedTasks({ info, accounts }: Call['merchant']): DemoTask[] {
  if (info.id !== '1001') return []
  return Array.from({ length: 23 }, (_, at) => {
    const [title = '', description = '', result = ''] = former[at % former.length]!
    return {
      ctime: stamp(seconds() - (at + 1) * 61_000),
      status: result ? 4 : 2,
      progress: 100,
      title,
      description,
      operator: String(accounts[at % accounts.length]!.real_name),
      result,
    }
  })
}
/** The merchant's tasks, the newest first. */
export const tasksOf = (merchant: Call['merchant']) => merchant.part(seedTasks)

/** Unix seconds for a time like "05-08 14:35", or "0" for now. Without a year it means the next such day. */
export function timeOf(times = '0') {
  const now = seconds()
  if (times === '0') return now
  const parts = found(/^(\d\d)-(\d\d)\s(\d\d):(\d\d)$/.exec(times), '执行时间不正确')
  const [month, day, hour, minute] = parts.slice(1).map(Number) as [number, number, number, number]
  const date = new Date(now * 1000)
  date.setHours(hour, minute, 0, 0)
  date.setMonth(month - 1, day)
  // A day that lies months back belongs to the next year.
  if (now - date.getTime() / 1000 > 180 * 86_400) date.setFullYear(date.getFullYear() + 1)
  return Math.max(date.getTime() / 1000, now)
}

interface Work {
  title: string
  description: string
  /** Unix seconds. */
  at?: number
  /** The pieces of work, listed when the task begins. If one is refused, the others are done all the same. */
  pieces: () => (() => unknown)[]
  /** What the task's result says besides the failures. */
  outcome?: () => string
}

/** Starts a task that runs in the background: the client gets its reply at once. */
export function startTask(
  { merchant, account }: Pick<Call, 'merchant' | 'account'>,
  { title, description, at = 0, pieces, outcome }: Work,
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

  async function run() {
    await wait(merchant, Math.max((at - seconds()) / 60, 0.02))
    task.status = 1
    const all = pieces()
    const failures = new Set<string>()
    for (const [done, piece] of all.entries()) {
      const progress = Math.floor((done / all.length) * 4) * 25
      if (progress > Number(task.progress)) {
        task.progress = progress
        await wait(merchant, 0.01)
      }
      // Lets other calls through, so that orders don't wait for thousands of goods.
      if (done % 100 === 99) await new Promise((goOn) => setTimeout(goOn))
      try {
        piece()
      } catch (error) {
        if (!(error instanceof Refusal)) throw error
        failures.add(error.message)
      }
    }
    task.status = failures.size ? 4 : 2
    task.progress = 100
    const failed = failures.size ? `${failures.size}项失败：${[...failures].join('；')}` : ''
    task.result = [outcome?.(), failed].filter(Boolean).join('；')
  }
  void run()
}
