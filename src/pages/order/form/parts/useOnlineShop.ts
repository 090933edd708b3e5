import { computed, shallowRef } from 'vue'
import { showFailure } from '@/api'
import { useAppStore } from '@/store/modules/app'
import { useChannelStore } from '@/store/modules/channel'
import { useOrderFormStore } from '@/store/modules/orderForm'
import { level } from '@/styles/tokens'
import type { ChannelName, OrderFormRecord } from '@/types/orderForm'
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

  function shopOf({ channel_id }: OrderFormRecord) {
    const isChosen = !['', '0'].includes(String(channel_id ?? ''))
    return isChosen ? channel_id : (choices.value[0]?.value ?? 0)
  }
  const shown = computed(() => shopOf(form.getForm))
  const name = computed(() => choices.value.find(({ value }) => String(value) === String(shown.value))?.name)

  /**
   * Puts the shop on show into the order, directly before that is sent. Earlier, the default would count as a change of
   * the user's, and undo a colleague's choice. By then, another order may be in the form.
   */
  const settle = (record: OrderFormRecord) => void (record.channel_id = shopOf(record))

  async function choose() {
    const chosen = await openSheet<ChannelName>((sheet) => ({
      title: '线上店铺',
      component: SelectChannel,
      options: {
        selectList: app.orderConfig.source,
        itemData: choices.value,
        value: shown.value,
      },
      events: { confirm: sheet.answer },
      zIndex: level.drawer,
    }))
    form.getForm.channel_id = chosen.value
  }

  return { choices, name, choose, settle }
}
