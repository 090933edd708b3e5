/*
 * Keeps the state of the form and sends it in one of two ways, settled by the page's `id` at the
 * start. A stored template is read, changed and sent alone. A new one starts from suggestions:
 * `form.type` picks the band, `generate` can replace that band's texts, and `save` sends the
 * ticked ones with the typed text.
 */
import { reactive } from 'vue'
import { $api } from '@/api'
import { bands } from '@/components/reviews/setting/bands'
import { getRecord } from '@/components/reviews/setting/records'
import { useSuggested } from '@/components/reviews/setting/useSuggested'
import { generateTexts, getFilterConf } from '@/components/reviews/texts'
import { usePageInput } from '@/composables/pageInput'
import { sendOrWarn } from '@/composables/sendOrWarn'
import { storedRecord } from '@/composables/storedRecord'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { makeLoad, useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import type { ReplyTemplate, ScoreBand } from '@/types/reviews'
import { $toast, underMask } from '@/utils/toast'

/** Changes a reply template, or adds several for one score band: ticked suggestions and the typed text. */
export function useTemplateForm() {
  const { id = '' } = usePageInput<{ id: string }>().value
  // An empty id, "0" and a text that is no number all count as new.
  const isNew = !Number(id)
  const form = reactive<Pick<ReplyTemplate, 'type' | 'content'>>({ type: 5, content: '' })

  const stored = storedRecord(
    () => form,
    async () => {
      if (isNew) return {}
      const { type, content } = await getRecord<Partial<ReplyTemplate>>('template', id)
      return { type: (Number(type) || 5) as ScoreBand, content: content ?? '' }
    },
  )
  const detail = useLoad(stored.load)

  const conf = makeLoad(getFilterConf)
  if (isNew) void conf.load()

  const generated = reactive<Partial<Record<ScoreBand, string[]>>>({})
  const suggested = useSuggested(() => {
    // Suggestions are matched to bands by position, not by value; generated texts of the band come
    // first.
    const at = bands.findIndex(({ value }) => value === form.type)
    return generated[form.type] ?? conf.data?.suggest_templates?.[at]?.templates
  })

  const back = useBack()
  const { isSending, submit } = useSubmit()
  holdBackWhile(isSending)
  const { submit: suggest } = useSubmit()

  const generate = () =>
    suggest(async () => {
      // `value` is fixed before the wait, so the texts land in the band they were asked for even
      // if the user picks another meanwhile.
      const { value, prompts } = bands.find((band) => band.value === form.type)!
      // If `group_review` is there but lacks this band, the band's own `prompts` are not used and
      // the toast shows.
      const asked = conf.data && 'group_review' in conf.data ? conf.data.group_review?.[value] : prompts
      if (!asked) return $toast('生成失败...')
      generated[value] = await underMask(() => generateTexts(asked))
    })

  const change = () =>
    stored.save(
      () => ({ id, ...form }),
      (fields) => $api.call('/reviews/templateSubmit/', fields),
    )
  const add = (texts: string[]) =>
    $api.call('/reviews/templateMultiSubmit/', { type: form.type, content_arr: JSON.stringify(texts) })

  const save = () =>
    submit(async () => {
      const texts = [...suggested.chosen.value, form.content].filter(Boolean)
      if (isNew && !texts.length) return $toast('请输入添加的内容')
      await (isNew ? sendOrWarn(() => underMask(() => add(texts)), '模版列表') : change())
      $toast(isNew ? '添加成功' : '保存成功')
      back()
    })

  return { isNew, form, detail, suggested, generate, isSending, save }
}
