import { computed, useTemplateRef } from 'vue'
import { showFailure } from '@/api'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { useMakeStore } from '@/store/modules/make'
import type { MakerSettingChange } from '@/types/make'
import { whileHere } from '@/utils/layers'
import { $toast, underMask } from '@/utils/toast'
import { askMode, type Mode } from './askMode'

const useSwitch = (key: string) => useTemplateRef<{ reset(): void }>(key)

/** The production service's settings of the merchant; each is saved at once. */
export function useMakeSetting() {
  const make = useMakeStore()
  const settings = useLoad(() => make.makeGetSetting(true))
  const setting = computed(() => settings.data ?? {})
  const isReturning = computed(() => Number(setting.value.is_upload_media) === 1)

  const switches = Object.fromEntries(
    ['returnUploadMedia', 'uploadDonePhoto', 'showTodayOrder'].map((key) => [key, useSwitch(key)]),
  )

  async function save(change: MakerSettingChange, title = '') {
    const answer = make.makeSaveSetting(change).then(
      () => $toast(`${title}设置成功`),
      (error) => {
        switches[change.key]?.value?.reset()
        showFailure(error)
      },
    )
    // It may have been saved although no answer came, and another phone may be the reason for a refusal.
    await whileHere(answer)
    await settings.load()
  }

  const { submit } = useSubmit()
  /** The mask keeps what is on show from being changed before it is true again. */
  const send = (run: () => Promise<unknown>) => submit(() => underMask(run))

  async function onSelector(mode: Mode) {
    const change = await askMode(mode, setting.value)
    await send(() => save(change, mode.title))
  }

  function onSwitchChange(key: string, state?: boolean | number) {
    const val = state ? 1 : 2
    // The photos that are sent back are those of the report.
    const keys = key === 'uploadDonePhoto' && isReturning.value ? ['returnUploadMedia', key] : [key]
    return send(() => Promise.all(keys.map((each) => save({ key: each, val }))))
  }

  return { settings, setting, isReturning, onSelector, onSwitchChange }
}
