import { Statistic } from '@/utils/statistic'

/** Counts a step of binding a courier company in the statistics. `page`: where the step is taken. */
export const report = (page: string, tag: string, step: string) =>
  Statistic.eventTrig('logistic', { action: `${page}__${tag}__${step}` })

/** Counts in the statistics whether a request succeeds or fails. */
export async function reportEnd<T>(page: string, tag: string, step: string, request: Promise<T>) {
  try {
    const answer = await request
    report(page, tag, `${step}__success`)
    return answer
  } catch (error) {
    report(page, tag, `${step}__failed`)
    throw error
  }
}
