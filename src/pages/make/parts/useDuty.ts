/*
 * Lets a maker choose a duty status, asks to confirm it with a hint on what it entails, and sends
 * it. The status shown is read from the store's sign-in data, so it changes when the store does
 * and not by the choice itself.
 */
import { computed, h } from 'vue'
import TipsBody from '@/components/kit/TipsBody.vue'
import { pickOne } from '@/composables/pickers'
import { useSubmit } from '@/composables/useSubmit'
import { OFF_DUTY, ON_DUTY } from '@/lib/const/make'
import { useMakeStore } from '@/store/modules/make'
import { $confirmNew } from '@/utils/dialog'
import { $toast, underMask } from '@/utils/toast'

const BUSY = 3
const duties: Record<number, { title: string; word: string; hint: string }> = {
  [ON_DUTY]: { title: '上班中', word: '上班', hint: '上班后，将开始订单承接，请确认是否上班' },
  [OFF_DUTY]: { title: '已下班', word: '下班', hint: '下班后，将无法进行订单制作，请谨慎操作' },
  [BUSY]: { title: '忙碌中', word: '忙碌', hint: '忙碌中，状态系统将不会为您自动派单，是否确认修改状态' },
}
/**
 * Object keys are strings, so the key that is picked has to be made a number again before it is
 * compared.
 */
const titles = Object.fromEntries(Object.entries(duties).map(([duty, { title }]) => [duty, title]))
const title = '设置上班状态'

/** Whether a maker is on duty, off duty or busy. */
export function useDuty(countMaking: () => number) {
  const make = useMakeStore()
  const { submit } = useSubmit()
  // A missing status gives NaN, which matches no duty; the title then falls back to the general
  // one.
  const duty = computed(() => Number(make.getMakeLoginConfig.duty_status))

  const changeDuty = () =>
    submit(async () => {
      const status = Number((await pickOne({ title, itemData: titles, value: duty.value })).key)
      // Orders in the making only prevent going off duty, not being busy. They are counted after
      // the choice, so the number is up to date.
      if (status === OFF_DUTY && countMaking() > 0) return $toast('当前存在制作中订单，无法下班')
      const { word, hint } = duties[status]!
      // If the choice or this question is rejected, the rest is skipped and no status is sent.
      await $confirmNew({
        title: `${word}打卡`,
        titleAlign: 'center',
        body: () => h(TipsBody, { text: `${hint}打卡` }),
        cancelBtnType: 'primary',
        confirmBtnType: 'default',
        confirmBtnText: `确认${word}`,
      })
      await underMask(() => make.makeStaffDutyStatus({ status }))
    })

  return {
    dutyTitle: computed(() => titles[duty.value] ?? title),
    isOnDuty: computed(() => duty.value === ON_DUTY),
    changeDuty,
  }
}
