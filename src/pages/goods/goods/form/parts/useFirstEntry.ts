import { useRouter } from 'vue-router'
import { askEither } from '@/utils/dialog'
import { hasFields } from '@/utils/data'
import { whileHere } from '@/utils/layers'
import { underMask } from '@/utils/toast'

/** Newcomers have nothing to choose from yet: they are led to where the first entry is made, and the form waits for them. */
export function useFirstEntry() {
  const router = useRouter()

  return async (
    list: () => object,
    load: () => Promise<unknown>,
    way: { title: string; text: string; name: string },
  ) => {
    // It may have been made since.
    if (!hasFields(list())) await whileHere(underMask(load))
    if (hasFields(list())) return
    if (await askEither({ title: way.title, confirmBtn: { text: way.text } }))
      await router.push({ name: way.name })
    throw 'close'
  }
}
