/*
 * Loads a claim into an editable form and files it in a fixed order: check, upload, submit, then
 * tell the user. `form` is the state they share: the pickers change it, the uploads write their
 * results into it, and encodeClaim reads it last. A fault found by the check or a failed upload
 * throws, which skips the steps after it.
 */
import { computed, h, ref } from 'vue'
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import TipsBody from '@/components/kit/TipsBody.vue'
import { pickOne } from '@/composables/pickers'
import { uploadPictures } from '@/composables/pictures'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { holdBackWhile, useBack, useBackTo, usePageEnd } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useLook } from '@/composables/useLook'
import { useSubmit } from '@/composables/useSubmit'
import { UPLOAD_FLAG_INSURE } from '@/config/upload'
import { useClaimStore } from '@/store/modules/claim'
import { level } from '@/styles/tokens'
import type { ClaimChoice, ClaimProof } from '@/types/claim'
import type { Failure } from '@/types/reply'
import { listOf } from '@/utils/data'
import { askEither } from '@/utils/dialog'
import { onThisPage } from '@/utils/layers'
import { encodeClaim, fillClaim, findFault, proofsOf } from './claimForm'

export interface ClaimFormInput {
  orderId: string
  deliveryId: string | number
}

const filedText =
  '理赔资料已收到，我们会帮助您和配送方申请理赔，具体理赔结果可前往<b>我的-常用功能-理赔进度</b>中查看后续情况'

/**
 * Maps each value to its name: an option with the name '蛋糕' and the value 'cake' gives { cake:
 * '蛋糕' }. If two options share a value, the later name wins.
 */
const namesOf = ({ options }: ClaimChoice) =>
  Object.fromEntries(options.map(({ name, value }) => [value, name]))

/** The form that claims compensation from a courier company, or adds proofs that it still asks for. */
export function useClaimForm({ orderId = '', deliveryId = '' }: Partial<ClaimFormInput>) {
  const router = useRouter()
  const store = useClaimStore()
  const form = ref(fillClaim({}))
  const loaded = useLoad(async () => {
    await store.claimApply({ order_id: orderId, delivery_id: deliveryId })
    form.value = fillClaim(store.claimForm, orderId)
    return true
  })

  const names = computed(() => ({
    claim_type: namesOf(form.value.claim_type),
    goods_type: namesOf(form.value.goods_type),
  }))
  const notes = computed(() =>
    Object.fromEntries(listOf(form.value.error_tip).map(({ key, text }) => [key, text])),
  )

  async function choose(field: 'claim_type' | 'goods_type', title: string) {
    const choice = form.value[field]
    const question = { title, itemData: names.value[field], value: choice.value, zIndex: level.drawer }
    // A pick that rejects leaves the value as it was.
    choice.value = String((await pickOne(question)).key)
  }

  const back = useBack()
  const showClaims = useBackTo('claimList')
  const { isSending, submit, underMask } = useSubmit()
  holdBackWhile(isSending)

  const tellFiled = usePageEnd(async () => {
    const looks = await askEither({
      body: () => h(TipsBody, { text: filedText }),
      confirmBtn: { text: '去查看' },
      cancelBtn: { text: '暂不去' },
    })
    if (looks) showClaims()
    else back()
  })

  // Pushes the list on top of the form, because the claim may not have been filed and the form is
  // then needed again.
  const look = useLook(() => router.push({ name: 'claimList' }), back)

  /** The proofs are uploaded first, because a claim without one of them would be refused. */
  async function uploadProofs() {
    // Taken before the first await, so that it can tell later whether the user is still where the
    // upload began.
    const isHere = onThisPage()
    const claim = form.value
    const proofs = proofsOf(claim).map(({ value }) => value)
    const upload = async (proof: ClaimProof) => {
      claim[proof] = await uploadPictures(claim[proof], UPLOAD_FLAG_INSURE, false)
    }
    // The kinds of proof are uploaded side by side; each writes only its own field, so none
    // overwrites another.
    await Promise.all(proofs.map(upload))
    // The failed upload has already been toasted. Who has left in the belief that the claim is filed needs more.
    if (proofs.some((proof) => claim[proof].some(({ file }) => file)))
      throw (isHere() ? {} : { message: '图片未上传，请重新操作' }) satisfies Failure
  }

  // Reads the form when it is called, which must be after the uploads: before them the proofs
  // still hold files of the phone.
  const file = () =>
    $api.call(`${orderRoot(form.value.order_id).baseUrl}/claim/submit/`, encodeClaim(form.value))

  const send = () =>
    submit(async () => {
      const message = findFault(form.value)
      if (message) throw { message } satisfies Failure
      await underMask(uploadProofs)
      // Only the filing is wrapped: if its answer is lost, the claim may exist all the same,
      // whereas a failed upload surely files nothing.
      await sendOrWarn(() => underMask(file), '理赔列表', look)
      // Not awaited, so the sending ends here and doesn't last as long as the dialog is open.
      tellFiled()
    })

  return { form, loaded, names, notes, choose, isSending, send }
}
