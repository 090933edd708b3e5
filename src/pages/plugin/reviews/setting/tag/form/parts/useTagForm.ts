/*
 * Loads the filter settings and the tag, suggests tags for the chosen type and direction, and
 * sends the result. The steps share `form`: `chooseType` writes to it, the suggestions follow it,
 * and `save` joins the ticked ones to the typed tag if the tag is new.
 */
import { computed, reactive } from 'vue'
import { $api } from '@/api'
import { getRecord } from '@/components/reviews/setting/records'
import { useSuggested } from '@/components/reviews/setting/useSuggested'
import { getFilterConf } from '@/components/reviews/texts'
import { usePageInput } from '@/composables/pageInput'
import { pickOne } from '@/composables/pickers'
import { storedRecord } from '@/composables/storedRecord'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { level } from '@/styles/tokens'
import { listOf } from '@/utils/data'
import { $toast } from '@/utils/toast'

interface TagDetail {
  tag: string
  /**
   * Can be text from the service or a number set by the form, so comparisons go through `Number`.
   */
  type: string | number
  /** 1: a tag for good words. */
  direction: string | number
}

/** Changes a review tag, or adds one together with the suggested tags that are ticked. */
export function useTagForm() {
  const { id = '0' } = usePageInput<{ id: string }>().value
  const isNew = !Number(id)
  const form = reactive<TagDetail>({ tag: '', type: 1, direction: 1 })

  const stored = storedRecord(
    () => form,
    async () => {
      if (isNew) return {}
      const { tag, type, direction } = await getRecord<Partial<TagDetail>>('tag', id)
      return { tag: tag ?? '', type: type ?? '', direction: direction ?? '' }
    },
  )
  // One load covers both reads, so if either fails, `conf` counts as failed and has no data.
  const conf = useLoad(async () => {
    const found = await getFilterConf()
    await stored.load()
    return found
  })
  const typeName = computed(() => conf.data?.type?.[form.type])

  const suggested = useSuggested(() => {
    const ofType = listOf(conf.data?.suggest_tags).find(({ value }) => Number(value) === Number(form.type))
    // `Number` is needed because the text "0" is truthy and would pick the tags of `upon`.
    return ofType?.[Number(form.direction) ? 'upon' : 'below']?.tags
  })

  async function chooseType() {
    const question = { title: '选择类型', itemData: conf.data?.type ?? {}, value: form.type }
    form.type = (await pickOne({ ...question, zIndex: level.drawer })).key
  }

  const back = useBack()
  const { isSending, submit } = useSubmit()
  holdBackWhile(isSending)

  const save = () =>
    submit(async () => {
      // Ticked suggestions alone are not enough: a typed tag is required.
      if (!form.tag) return $toast('请填写标签名称')
      if (!form.type) return $toast('请选择标签类型')
      // The service splits the text of new tags at its commas and adds each part as a tag.
      const added = isNew ? `,${suggested.chosen.value.join()}` : ''
      // A function, so that the fields can be put together after `stored.save` has taken over
      // newer values from the service. With 香 typed and 热乎 and 量大 ticked, the tag is "香,热乎,量大".
      const ready = () => ({ ...form, tag: form.tag + added, id })
      const send = (fields: ReturnType<typeof ready>) => $api.call('/reviews/tagSubmit/', fields)
      await stored.save(ready, send, isNew && '标签列表')
      $toast(isNew ? '添加成功' : '编辑成功')
      back()
    })

  return { isNew, form, conf, typeName, suggested, chooseType, isSending, save }
}
