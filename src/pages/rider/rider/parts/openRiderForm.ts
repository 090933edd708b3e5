import { reactive } from 'vue'
import { $api } from '@/api'
import { sendFrom } from '@/composables/sendButtons'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { useSubmit } from '@/composables/useSubmit'
import { level } from '@/styles/tokens'
import type { OwnRider } from '@/types/rider'
import { $confirmNew } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { escapeText } from '@/utils/markup'
import { openSheet, type PopupButton } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'
import RiderForm from './RiderForm.vue'
import { findFault, readRider, riderFields, type readRules } from './riderForm'

interface Change {
  url: string
  fields?: Record<string, string | number>
  /** The toast after the change. */
  done: string
}

/** Adds, changes or deletes a rider, or sends him on or off duty. */
export const openRiderForm = (
  rider: Partial<OwnRider>,
  { hasDuty, hasShops, hasDefault }: ReturnType<typeof readRules>,
) =>
  openSheet<void>((sheet) => {
    const form = reactive(readRider(rider))
    const id = rider.id ?? 0
    const isKnown = !!(rider.name || rider.phone)
    const isOnDuty = Number(rider.is_work) > 0
    const duty = isOnDuty ? '下岗' : '上岗'

    const { submit } = useSubmit()
    const { confirm, beforeClose } = sendFrom(sheet, async ({ url, fields, done }: Change) => {
      const send = () => $api.call(url, { id, ...fields })
      await (Number(id) ? send() : sendOrWarn(send, '骑手列表'))
      $toast(done)
    })

    async function remove() {
      const name = escapeText(rider.name)
      await $confirmNew({ title: `确认删除骑手【${name}】吗? 删除后将不可恢复!` })
      confirm({ url: '/rider/delete/', done: '删除成功' })
    }

    const changeDuty = () =>
      submit(async () => {
        const ask = () => $api.call<string | number>('/rider/getTotal/', { id })
        const { data } = await whileHere(underMask(ask))
        if (Number(data) > 0) return $toast('该骑手还有订单未完成')
        await $confirmNew({ title: `确认该骑手${duty}吗?` })
        const fields = { is_work: isOnDuty ? 0 : 1 }
        confirm({ url: '/rider/workStatus/', fields, done: `骑手${duty}成功` })
      })

    function save() {
      const fault = findFault(form, hasShops)
      if (fault) return $toast(fault)
      const done = isKnown ? '修改成功' : '添加成功'
      confirm({ url: '/rider/submit/', fields: riderFields(form), done })
    }

    const buttons: PopupButton[] = [
      { text: '删除', cb: remove },
      ...(hasDuty ? [{ text: duty, cb: changeDuty }] : []),
      { text: '保存', class: 'primary', cb: save },
    ]
    return {
      // Belongs to the page, as the sheet for choosing shops does: otherwise that sheet would lie below this one.
      id: 'page-popup',
      title: isKnown ? '修改骑手' : '添加骑手',
      component: RiderForm,
      options: { form, hasShops, hasDefault, buttons },
      showFooter: true,
      beforeClose,
      zIndex: level.sheet,
    }
  })
