import { computed, useTemplateRef } from 'vue'
import { showFailure } from '@/api'
import { followed } from '@/composables/listChanges'
import { useFresh } from '@/composables/useFresh'
import { useLoad } from '@/composables/useLoad'
import { useMissed } from '@/composables/useMissed'
import { useSubmit } from '@/composables/useSubmit'
import { useMakeStore } from '@/store/modules/make'
import type { MakerSettingChange } from '@/types/make'
import { $toast, underMask } from '@/utils/toast'
import { askMode, type Mode } from './askMode'

const useSwitch = (key: string) => useTemplateRef<{ reset(): void }>(key)

/** The merchant's settings in the production service. Each change is saved at once. */
export function useMakeSetting() {
  const make = useMakeStore()
  const settings = useLoad(() => make.makeGetSetting(true))
  const setting = computed(() => settings.data ?? {})
  // Masked, so that the user can't change settings that are out of date.
  useFresh(() => underMask(settings.load))
  // If the answer to a change got lost, the settings may have failed to load after that, too.
  useMissed(settings.load)
  const isReturning = computed(() => Number(setting.value.is_upload_media) === 1)

  const switches = Object.fromEntries(
    ['returnUploadMedia', 'uploadDonePhoto', 'showTodayOrder'].map((key) => [key, useSwitch(key)]),
  )

  const save = (change: MakerSettingChange) =>
    make.makeSaveSetting(change).then(
      () => $toast('设置成功'),
      (error) => {
        switches[change.key]?.value?.reset()
        showFailure(error)
      },
    )

  const { submit } = useSubmit()

  const onSelector = (mode: Mode) =>
    askMode(mode, setting.value, async (changeOf) => {
      await make.makeSaveSetting(changeOf(await make.makeGetSetting(true)))
      $toast(`${mode.title}设置成功`)
    })

  function onSwitchChange(key: string, state?: boolean | number) {
    const val = state ? 1 : 2
    // "送前返图" sends back the photos of "拍照上报", so it is switched off together with that.
    const keys = key === 'uploadDonePhoto' && isReturning.value ? ['returnUploadMedia', key] : [key]
    return submit(() =>
      followed(() => underMask(() => Promise.all(keys.map((each) => save({ key: each, val }))))),
    )
  }

  return { settings, setting, isReturning, onSelector, onSwitchChange }
}
