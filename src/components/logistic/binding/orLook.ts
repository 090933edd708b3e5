import { isUnanswered } from '@/api'

/** A provider may be bound though the answer got lost: the page behind the sheet looks again. */
export async function orLook<T>(host: { reload?: () => unknown }, binding: Promise<T>) {
  try {
    return await binding
  } catch (error) {
    if (isUnanswered(error)) void host.reload?.()
    throw error
  }
}
