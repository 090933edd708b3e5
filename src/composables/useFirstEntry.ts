import { useRouter } from 'vue-router'
import { askEither } from '@/utils/dialog'
import { hasFields } from '@/utils/data'
import { whileHere } from '@/utils/layers'
import { underMask } from '@/utils/toast'

/** For lists that are still empty: offers the page that creates the first entry. The form keeps its state. */
export function useFirstEntry() {
  const router = useRouter()

  return async (
    list: () => object,
    load: () => Promise<unknown>,
    way: { title: string; text: string; name: string },
  ) => {
    // The first entry may have been created since the list was loaded.
    if (!hasFields(list())) await whileHere(underMask(load))
    if (hasFields(list())) return
    if (await askEither({ title: way.title, confirmBtn: { text: way.text } }))
      await router.push({ name: way.name })
    throw 'close'
  }
}
