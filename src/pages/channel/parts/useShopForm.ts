import { computed, ref } from 'vue'
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { formFields } from '@/api/formFields'
import { pageInput, usePageInput } from '@/composables/pageInput'
import { storedRecord } from '@/composables/storedRecord'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { useChannelStore } from '@/store/modules/channel'
import type { OnlineShop } from '@/types/channel'
import type { Failure } from '@/types/reply'
import { $confirmNew } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { whileHere } from '@/utils/layers'
import { $toast, underMask } from '@/utils/toast'

/** The form of an online shop: its name, the merchant's shop that gets its orders, and unbinding. */
export function useShopForm() {
  const { id = 0 } = usePageInput<{ id: string | number }>().value
  const router = useRouter()
  const back = useBack()
  const store = useChannelStore()
  const { isSending, submit } = useSubmit()
  holdBackWhile(isSending)

  const shop = ref({} as OnlineShop)
  const stored = storedRecord(
    () => shop.value,
    async () => {
      const known = Number(id) > 0 ? await store.channelDetail(id) : {}
      // Without an id, the form would be saved as a new shop.
      if (!known.id) throw { message: '店铺不存在' } satisfies Failure
      return known
    },
    [['category_id', 'category_name']],
  )
  const loaded = useLoad(stored.load)
  // If the categories can't be loaded, the form still works without them.
  store.channelConfig().catch(() => {})

  const categories = computed(() =>
    Object.fromEntries(Object.values(store.channelCategory).map(({ value, name }) => [value, name])),
  )

  function leave(text: string) {
    $toast(text)
    eventBus.$emit('channelAuthFinished')
    back()
  }

  // `release` is a record, or an empty list. It is left out, as it would be stored as a text.
  const ready = () => formFields({ ...shop.value, release: undefined })
  const save = () =>
    submit(async () => {
      await stored.save(ready, store.channelSubmit)
      leave('保存成功！')
    })

  async function unbindHere(id: OnlineShop['id']) {
    await underMask(() => $api.call('/channel/delete/', { id }))
    leave('解绑成功')
  }

  async function unbindOnPlatform(id: OnlineShop['id']) {
    const { url } = await whileHere(underMask(() => store.release(id)))
    const page = { url, title: '授权解绑', channel: shop.value.tag, refer: 'release' }
    // Replaces this page, so that the back button leads to the list: the shop may be unbound by then, and not
    // every platform reports that.
    await router.replace(pageInput('/webview', page, { hidden: true }))
  }

  const remove = () =>
    submit(async () => {
      await $confirmNew({ title: '确定解绑当前店铺?', titleAlign: 'center' })
      const { id, release_type } = shop.value
      if (Number(release_type) === 1) await unbindHere(id)
      if (Number(release_type) === 2) await unbindOnPlatform(id)
    })

  return { shop, loaded, categories, isSending, save, remove }
}
