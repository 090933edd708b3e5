import type { Failure } from '@/types/reply'
import { deepClone } from '@/utils/data'
import { onThisPage } from '@/utils/layers'
import { underMask } from '@/utils/toast'
import { ownChanges } from './ownChanges'
import { sendOrWarn } from './sendOrWarn'

/**
 * For a form that sends all of a stored record. Right before a save the record is read again, and what the user hasn't
 * changed is sent as it is by then: a colleague may have changed it while the form was open.
 *
 * `read` gives the record with the fields of the form; for a new one it gives `{}`, without asking the service. Fields
 * that the service doesn't send are as in the empty form, and those that the form doesn't have are sent back as read.
 * `together` is that of `ownChanges`.
 */
export function storedRecord<T extends object>(
  form: () => T,
  read: () => Promise<Partial<T>>,
  together?: (keyof T)[][],
) {
  const changes = ownChanges(form, together)
  const empty = deepClone(form())
  const isHere = onThisPage()
  const readAll = async (): Promise<T> => ({ ...deepClone(empty), ...(await read()) })

  return {
    /** Fills the form. To be given to `useLoad`. */
    async load() {
      const loaded = await readAll()
      Object.assign(form(), loaded)
      changes.begin(loaded)
      return loaded
    },
    /**
     * `ready` gives the fields to send, or throws what is wrong with the form, which it mustn't change. It runs a second
     * time when a colleague's changes are in. The form is covered meanwhile, but never another page: a save can be the
     * second step, for which the user hasn't waited. For a new record, `where` and `look` are those of `sendOrWarn`.
     */
    save<Ready, Answer>(
      ready: () => Ready,
      send: (fields: Ready) => Promise<Answer>,
      where?: string | false,
      look?: () => unknown,
    ) {
      async function saveNow() {
        let fields: Ready
        try {
          ready()
          changes.takeNews(await readAll())
          fields = ready()
        } catch (failure) {
          throw Object.assign(failure as Failure, { isUnsent: true })
        }
        return changes.save(() => send(fields))
      }
      const run = () => (isHere() ? underMask(saveNow) : saveNow())
      return where ? sendOrWarn(run, where, look) : run()
    },
  }
}
