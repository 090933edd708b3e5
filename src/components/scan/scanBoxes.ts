import { $api } from '@/api'
import { useDevices } from '@/components/printer/tiles/useDevices'
import { useInitStore } from '@/store/modules/init'
import type { ScanBox } from '@/types/hardware'
import { listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { underMask } from '@/utils/toast'

/** Names the merchant whose scan boxes are meant, in the form that the service expects. */
export const ownMerchant = () => ({ merchant_id: useInitStore().account.merchant_id ?? '' })

/**
 * The merchant's scan boxes (扫码盒子): devices that read the codes on order tickets. `onLoad` runs each time the list has
 * been loaded.
 */
export const useScanBoxes = (onLoad = () => {}) =>
  useDevices(async () => {
    const { data } = await $api.call<ScanBox[]>('/hardware/boxList/', ownMerchant())
    onLoad()
    return listOf(data)
  })

/** Asks the user first. Returns the remaining boxes, or false if none was deleted. */
export async function deleteBox(id: ScanBox['id']) {
  await $confirmNew({ title: '是否删除此盒子？', titleAlign: 'center' })
  const { data } = await underMask(() => $api.call<ScanBox[] | false>('/hardware/boxDel/', { id }))
  return data
}
