import { isUnanswered } from '@/api'
import type { LogisticHost } from '../host'

/** A provider may be bound though the answer got lost: the page behind the sheet looks again. */
export async function orLook<T>(host: LogisticHost, binding: Promise<T>) {
  try {
    return await binding
  } catch (error) {
    if (isUnanswered(error)) void host.reload()
    throw error
  }
}
