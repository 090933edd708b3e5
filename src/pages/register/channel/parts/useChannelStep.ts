/*
 * Loads the platforms for the shop that the sign-up has stored and keeps them as a list, from
 * which both ways out of the page are decided. Choosing a platform shows the shops already bound
 * to it, if there are some, and then starts a binding, which is also handed the loader. Going on
 * looks through the same list: with no shop on it the user is asked, and the service is told
 * before the page changes.
 */
import { computed } from 'vue'
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { useChannelBinding } from '@/components/channel/binding/useChannelBinding'
import { pageInput } from '@/composables/pageInput'
import { holdBackWhile } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import type { ChannelTab, OnlineShop } from '@/types/channel'
import { listOf } from '@/utils/data'
import { askEither } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { openSheet } from '@/utils/popup'
import { service } from '@/utils/service'
import { underMask } from '@/utils/toast'
import { useRegisterStep } from '../../parts/useRegisterStep'
import BoundShops from './BoundShops.vue'

interface Platform extends ChannelTab {
  /** The online shops that the new shop has on this platform. */
  list: OnlineShop[]
}

/** The third step of the sign-up: the online shops whose orders come in. */
export function useChannelStep() {
  const router = useRouter()
  const { report, contact } = useRegisterStep('registerChannel')
  const { isSending, submit } = useSubmit()
  holdBackWhile(isSending)
  const { id: shop_id = '' } = service.getRegisterShopInfo()

  const platforms = useLoad(async () => {
    const { data } = await $api.call<Platform[]>('/register/getChannelList/', { shop_id })
    // Both levels go through listOf, since choose and next read list.length without a check of
    // their own.
    return listOf(data).map((platform) => ({ ...platform, list: listOf(platform.list) }))
  })
  // Empty until the first answer is in, so a tap on next before then asks the question as if
  // nothing were bound.
  const list = computed(() => platforms.data ?? [])
  const { onClickChannel } = useChannelBinding('registerChannel', platforms.load, contact)

  const showBound = (shops: OnlineShop[]) =>
    openSheet<void>((sheet) => ({
      title: '继续添加渠道',
      component: BoundShops,
      options: {
        shops,
        buttons: [
          { text: '取消', cb: () => sheet.close('cancel') },
          { text: '继续绑定', class: 'primary', cb: () => sheet.answer() },
        ],
      },
      showFooter: true,
    }))

  // Waits for the sheet before it starts the binding. A platform with an empty list skips the
  // sheet.
  async function choose(platform: Platform) {
    if (platform.list.length) await showBound(platform.list)
    await onClickChannel(platform)
  }

  const next = () =>
    submit(async () => {
      // One shop on one platform is enough: lists of lengths 0 and 1 go on without a question,
      // lengths 0 and 0 ask.
      if (!list.value.some((platform) => platform.list.length)) {
        const staysHere = await askEither({
          title: '您还未绑定线上店铺，只能使用手动录入订单功能，确认到下一步吗？',
          cancelBtn: { text: '以后再说' },
          confirmBtn: { text: '继续绑定' },
        })
        // The confirm button is the one that stays, so nothing is sent and the page is kept.
        if (staysHere) return
        await whileHere(underMask(() => $api.call('/register/ignoreStatus/')))
        report('__ignore_status')
      }
      // Replaces the entry in the history, so a step back from the courier step does not land
      // here.
      await router.replace(pageInput('registerLogistic', { refer: 'register_channel' }))
    })

  function skip() {
    report('__btn_ignore')
    return next()
  }

  return { platforms, list, isSending, contact, choose, next, skip }
}
