import { onUnmounted } from 'vue'
import { useRouter } from 'vue-router'
import { $api, showFailure } from '@/api'
import { deleteBox, ownMerchant, useScanBoxes } from '@/components/scan/scanBoxes'
import { pageInput } from '@/composables/pageInput'
import { useSubmit } from '@/composables/useSubmit'
import type { ScanBox } from '@/types/hardware'

/** Milliseconds from loading the list to asking for the boxes' states: the service first has to reach the boxes. */
const UNTIL_ANSWERED = 3000

/** The merchant's scan boxes with the state of their network. */
export function useNetworkBoxes() {
  const router = useRouter()
  const { submit } = useSubmit()

  let timer: ReturnType<typeof setTimeout> | undefined
  const boxes = useScanBoxes(() => {
    clearTimeout(timer)
    timer = setTimeout(() => void askStates().catch(showFailure), UNTIL_ANSWERED)
  })
  onUnmounted(() => clearTimeout(timer))

  async function askStates() {
    const { data } = await $api.call<Record<string, number | string>>('/hardware/wifiState/', ownMerchant())
    boxes.data = boxes.data?.map((box) => ({ ...box, wifi_network: Number(data?.[box.id]) > 0 ? 1 : 0 }))
  }

  const removeBox = ({ id }: ScanBox) =>
    submit(async () => {
      const left = await deleteBox(id)
      if (left !== false) boxes.data = left || []
    })

  function connectBox({ id, wifi_network, wifi_config }: ScanBox) {
    const data = isConnected({ wifi_network }) ? wifi_config : {}
    // `hidden` keeps the network's password out of the page's address.
    void router.push(
      pageInput('scanNetworkInfo', { status: wifi_network, data, box_id: id }, { hidden: true }),
    )
  }

  return { boxes, removeBox, connectBox }
}

export const isConnected = ({ wifi_network }: Pick<ScanBox, 'wifi_network'>) => Number(wifi_network) > 0
