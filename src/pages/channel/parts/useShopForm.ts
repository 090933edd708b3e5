import { computed, ref } from 'vue'
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { formFields } from '@/api/formFields'
import { pageInput, usePageInput } from '@/composables/pageInput'
import { useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { useChannelStore } from '@/store/modules/channel'
import type { OnlineShop } from '@/types/channel'
import type { Failure } from '@/types/reply'
import { $confirmNew } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { whileHere } from '@/utils/layers'
import { $toast, underMask } from '@/utils/toast'

/** One online shop: what it is called, who gets its orders, and its end. */
export function useShopForm() {
  const input = usePageInput<{ id: string | number }>()
  const router = useRouter()
  const back = useBack()
  const store = useChannelStore()
  const { isSending, submit } = useSubmit()

  const shop = ref({} as OnlineShop)
  const loaded = useLoad(async () => {
    const id = input.value.id ?? 0
    const known = Number(id) > 0 ? await store.channelDetail(id) : {}
    // An empty form would be saved as another shop.
    if (!known.id) throw { message: '店铺不存在' } satisfies Failure
    shop.value = known as OnlineShop
    return true
  })
  // Without it the form still serves: there is less to choose.
  store.channelConfig().catch(() => {})

  const categories = computed(() =>
    Object.fromEntries(Object.values(store.channelCategory).map(({ value, name }) => [value, name])),
  )

  function leave(text: string) {
    $toast(text)
    eventBus.$emit('channelAuthFinished')
    back()
  }

  const save = () =>
    submit(async () => {
      // This record is a list while it is empty, and would be stored as a text.
      await store.channelSubmit(formFields({ ...shop.value, release: undefined }))
      leave('保存成功！')
    })

  async function unbindHere(id: OnlineShop['id']) {
    await underMask(() => $api.call('/channel/delete/', { id }))
    leave('解绑成功')
  }

  async function unbindOnPlatform(id: OnlineShop['id']) {
    const { url } = await whileHere(underMask(() => store.release(id)))
    const page = { url, title: '授权解绑', channel: shop.value.tag, refer: 'release' }
    // Not every platform tells how it ended, and a shop that is gone has no form: the way back leads to the list.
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
