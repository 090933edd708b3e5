/*
 * Opens the sheet for one rider and carries out what its buttons ask. Saving checks the form and
 * hands `change` to `confirm`, which `sendFrom` made for this sheet; for a listed rider `change`
 * reads him again before it checks and sends. Deleting and changing duty ask the user first and
 * then go through the same `confirm`. An id of 0 stands for a rider who isn't listed yet.
 */
import { reactive } from 'vue'
import { $api } from '@/api'
import { ownChanges } from '@/composables/ownChanges'
import { sendFrom } from '@/composables/sendButtons'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { useSubmit } from '@/composables/useSubmit'
import { level } from '@/styles/tokens'
import type { Failure } from '@/types/reply'
import type { OwnRider } from '@/types/rider'
import { listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { escapeText } from '@/utils/markup'
import { openSheet, type PopupButton } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'
import RiderForm from './RiderForm.vue'
import { findFault, readRider, riderFields, type readRules } from './riderForm'

/** The rider as he is listed now. The list finds him by his phone number, which a colleague may have changed. */
async function readAgain({ id, name, phone }: OwnRider) {
  // Looks at the first page of the results. Ids are compared as text, so 7 and '7' are the same
  // rider.
  async function find(keyword = '') {
    const { data } = await $api.call<{ data?: OwnRider[] }>('/rider/rider/', { keyword, page: 1 })
    return listOf(data?.data).find((each) => String(each.id) === String(id))
  }
  const phoneNow = async () => (await $api.call<OwnRider>('/rider/detail/', { id })).data?.phone
  // The details are asked for only if the number or name at hand doesn't find him.
  const rider = (await find(phone || name)) ?? (await find(await phoneNow()))
  if (!rider) throw { message: '骑手不存在' } satisfies Failure
  return readRider(rider)
}

/** Adds, changes or deletes a rider, or sends him on or off duty. */
export const openRiderForm = (
  rider: Partial<OwnRider>,
  { hasDuty, hasShops, hasDefault }: ReturnType<typeof readRules>,
) =>
  openSheet<void>((sheet) => {
    const form = reactive(readRider(rider))
    const changes = ownChanges(() => form)
    changes.begin(form)
    const id = rider.id ?? 0
    // Goes by name and phone, not by id: it chooses the wording, while `id` decides how things are
    // sent.
    const isKnown = !!(rider.name || rider.phone)
    const isOnDuty = Number(rider.is_work) > 0
    const duty = isOnDuty ? '下岗' : '上岗'

    const { submit } = useSubmit()
    const { confirm, beforeClose } = sendFrom(sheet, async (send: () => Promise<unknown>, done: string) => {
      // If the answer to a new rider gets lost, there is no id to look him up by, so the user is
      // pointed to 骑手列表.
      await (Number(id) ? send() : sendOrWarn(send, '骑手列表'))
      $toast(done)
    })

    async function remove() {
      const name = escapeText(rider.name)
      await $confirmNew({ title: `确认删除骑手【${name}】吗? 删除后将不可恢复!` })
      confirm(() => $api.call('/rider/delete/', { id }), '删除成功')
    }

    const changeDuty = () =>
      submit(async () => {
        const ask = () => $api.call<string | number>('/rider/getTotal/', { id })
        const { data } = await whileHere(underMask(ask))
        // With 2 orders open it ends here, before the user is asked to confirm.
        if (Number(data) > 0) return $toast('该骑手还有订单未完成')
        await $confirmNew({ title: `确认该骑手${duty}吗?` })
        const fields = { id, is_work: isOnDuty ? 0 : 1 }
        confirm(() => $api.call('/rider/workStatus/', fields), `骑手${duty}成功`)
      })

    async function change() {
      // Comes before the check, since news from the service may alter the form that `save` has
      // already checked.
      if (Number(id)) changes.takeNews(await readAgain({ ...rider, id }))
      const message = findFault(form, hasShops)
      if (message) throw { message } satisfies Failure
      await changes.save(() => $api.call('/rider/submit/', { id, ...riderFields(form) }))
    }

    function save() {
      const fault = findFault(form, hasShops)
      // Stops before anything is sent; the check in `change` runs during sending and has to throw
      // instead.
      if (fault) return $toast(fault)
      confirm(change, isKnown ? '修改成功' : '添加成功')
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
