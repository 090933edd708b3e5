import { Statistic } from '@/utils/statistic'

/** Counts a step on the way to a bound provider. `page`: where it is taken. */
export const report = (page: string, tag: string, step: string) =>
  Statistic.eventTrig('logistic', { action: `${page}__${tag}__${step}` })

/** The same for a request, by how it ends. */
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
