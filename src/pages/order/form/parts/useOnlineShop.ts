import { computed, shallowRef, watchEffect } from 'vue'
import { showFailure } from '@/api'
import { useAppStore } from '@/store/modules/app'
import { useChannelStore } from '@/store/modules/channel'
import { useOrderFormStore } from '@/store/modules/orderForm'
import { level } from '@/styles/tokens'
import type { ChannelName } from '@/types/orderForm'
import { openSheet } from '@/utils/popup'
import SelectChannel from './SelectChannel.vue'

/** The online shop that the order belongs to; by default the first one. */
export function useOnlineShop() {
  const form = useOrderFormStore()
  const app = useAppStore()

  const choices = shallowRef<ChannelName[]>([])
  useChannelStore()
    .channelNameList()
    .then((list) => (choices.value = list), showFailure)

  const isChosen = () => !['', '0'].includes(String(form.getForm.channel_id ?? ''))
  // A loaded order may come after the list, and empty the field again.
  watchEffect(() => {
    const [first] = choices.value
    if (first && !isChosen()) form.getForm.channel_id = first.value
  })

  const name = computed(
    () => choices.value.find(({ value }) => String(value) === String(form.getForm.channel_id))?.name,
  )

  async function choose() {
    const chosen = await openSheet<ChannelName>((sheet) => ({
      title: '线上店铺',
      component: SelectChannel,
      options: {
        selectList: app.orderConfig.source,
        itemData: choices.value,
        value: form.getForm.channel_id,
      },
      events: { confirm: sheet.answer },
      zIndex: level.drawer,
    }))
    form.getForm.channel_id = chosen.value
  }

  return { choices, name, choose }
}
