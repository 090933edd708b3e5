/*
 * Mounts the template form and the tag form in a bare app and checks which fields they send.
 * Requests end in a mock of `$api.call`, which looks its answer up in `answers` and notes the
 * fields in `sent`; both start afresh before each test. What a form loads at the start must be set
 * before `open`, which mounts it and waits; the test then changes the form as a user would and
 * calls `save`. An answer changed in between plays somebody else's edit.
 */
import { createPinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import { createRouter, createWebHashHistory, RouterView } from 'vue-router'
import { $api } from '@/api'
import type { ReviewFilterConf } from '@/types/reviews'
import { toast } from '@/utils/toast'
import { useTemplateForm } from './mode/form/parts/useTemplateForm'
import { useTagForm } from './tag/form/parts/useTagForm'

/**
 * The gaps matter: `{}` offers no templates, and `group_review` has no entry for band 3, so
 * `generate` must fail there.
 */
const conf: ReviewFilterConf = {
  suggest_templates: [{ templates: ['抱歉'] }, {}, { templates: ['谢谢', '常来', '您好'] }],
  group_review: { 2: ['道歉'], 5: ['道谢', '问好'] },
  suggest_tags: [{ value: 1, upon: { tags: ['好吃', '热乎', '量大'] }, below: { tags: ['太咸'] } }],
}

/** The service's answers by path, and the fields that it was sent last. */
let answers: Record<string, unknown>
let sent: Record<string, unknown>

beforeEach(() => {
  answers = { '/reviews/filterConf/': conf }
  sent = {}
  vi.spyOn($api, 'call').mockImplementation(async (url: string, fields?: unknown) => {
    // The search starts before the closing slash, so `/reviews/tagSubmit/` is noted as
    // `/tagSubmit/`.
    const path = url.slice(url.lastIndexOf('/', url.length - 2))
    sent[path] = fields
    // An `Error` in the table just marks a refusal; what gets thrown is a plain object with a
    // message.
    if (answers[url] instanceof Error) throw { errno: 0, message: '服务繁忙' }
    return { errno: 1, data: answers[url] ?? answers[path] }
  })
})
afterEach(() => vi.restoreAllMocks())

/**
 * A timer fires after the pending promise callbacks, and the mock answers without delay, so the
 * form has loaded by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))
async function open<Form>(useForm: () => Form, query = '') {
  let form!: Form
  const setup = () => {
    form = useForm()
    return () => null
  }
  const routes = [
    { path: '/', component: { render: () => null } },
    { path: '/form', component: { setup } },
  ]
  const router = createRouter({ history: createWebHashHistory(), routes })
  // Awaited before the mount, so the route and its query are there when `setup` runs.
  await router.push(`/form${query}`)
  createApp(RouterView).use(router).use(createPinia()).mount(document.createElement('div'))
  await settle()
  return form
}

test('chosen suggestions and the typed text become templates of one band', async () => {
  const { form, suggested, save } = await open(useTemplateForm)
  await save()
  expect(toast.value?.text).toBe('请输入添加的内容')
  expect(sent['/templateMultiSubmit/']).toBeUndefined()

  // Ticked as 2, then 0, but sent in the order of the suggestions. A lone space counts as text, as
  // just the empty string is dropped.
  suggested.toggle(2)
  suggested.toggle(0)
  form.content = ' '
  await save()
  expect(sent['/templateMultiSubmit/']).toEqual({ type: 5, content_arr: '["谢谢","您好"," "]' })
})

test('another band begins without ticks, and keeps what was generated for it', async () => {
  const { form, suggested, generate } = await open(useTemplateForm)
  suggested.toggle(0)
  form.type = 2
  await nextTick()
  expect([suggested.texts.value, suggested.chosen.value]).toEqual([['抱歉'], []])

  // Entries with empty or no content are dropped, which leaves one text for band 2.
  answers['/GetBulkAiReplyData/'] = [{ content: '对不起' }, { content: '' }, {}]
  await generate()
  expect(sent['/GetBulkAiReplyData/']).toEqual({ content: '%5B%22%E9%81%93%E6%AD%89%22%5D' })
  form.type = 3
  await generate()
  expect(toast.value?.text).toBe('生成失败...')
  form.type = 2
  expect(suggested.texts.value).toEqual(['对不起'])
})

test.each([
  ['template', useTemplateForm, new Error()],
  ['template', useTemplateForm, []],
  ['tag', useTagForm, new Error()],
  ['tag', useTagForm, {}],
])('a %s that can not be read is no empty one to save', async (kind, useForm, answer) => {
  answers[`/reviews/${kind}Detail/`] = answer
  const form = await open<object>(useForm, '?id=7')
  const read = 'detail' in form ? form.detail : (form as ReturnType<typeof useTagForm>).conf
  expect(read).toMatchObject({ isFailed: true, data: undefined })
})

test('a changed template keeps its band', async () => {
  answers['/reviews/templateDetail/'] = { type: 2, content: '抱歉' }
  const { form, save } = await open(useTemplateForm, '?id=7')
  form.content = '非常抱歉'
  await save()
  expect(sent['/templateSubmit/']).toEqual({ id: '7', type: 2, content: '非常抱歉' })
})

test('a save keeps what a colleague has changed meanwhile', async () => {
  answers['/reviews/templateDetail/'] = { type: 2, content: '抱歉' }
  const template = await open(useTemplateForm, '?id=7')
  template.form.content = '非常抱歉'
  // The record differs by the time of the save. The type wasn't touched here, so the new 3 goes
  // out, but the typed content wins over the new one.
  answers['/reviews/templateDetail/'] = { type: 3, content: '对不起' }
  await template.save()
  expect(sent['/templateSubmit/']).toEqual({ id: '7', type: 3, content: '非常抱歉' })

  answers['/reviews/tagDetail/'] = { id: 7, type: 1, direction: '1', tag: '咸' }
  const tag = await open(useTagForm, '?id=7')
  tag.form.direction = 0
  answers['/reviews/tagDetail/'] = { id: 7, type: 2, direction: '1', tag: '太咸' }
  await tag.save()
  expect(sent['/tagSubmit/']).toEqual({ id: '7', type: 2, direction: 0, tag: '太咸' })
})

test('the typed tag goes out with those chosen for its type and direction', async () => {
  const { form, suggested, save } = await open(useTagForm)
  form.tag = '香'
  // Indexes 2 and 1 are 量大 and 热乎; they follow the typed 香 in the order of the suggestions.
  suggested.toggle(2)
  suggested.toggle(1)
  await save()
  expect(sent['/tagSubmit/']).toEqual({ id: '0', type: 1, direction: 1, tag: '香,热乎,量大' })
})

test('the other direction suggests other tags, none of them chosen', async () => {
  const { form, suggested, save } = await open(useTagForm)
  suggested.toggle(0)
  form.direction = 0
  form.tag = '咸'
  await nextTick()
  expect(suggested.texts.value).toEqual(['太咸'])
  await save()
  // With no ticks the joined list is empty, so just the comma is left after the tag.
  expect(sent['/tagSubmit/']).toMatchObject({ direction: 0, tag: '咸,' })
})

test('a changed tag goes out alone', async () => {
  answers['/reviews/tagDetail/'] = { id: 7, type: 1, direction: '0', tag: '太咸' }
  const { save } = await open(useTagForm, '?id=7')
  await save()
  expect(sent['/tagSubmit/']).toEqual({ id: '7', type: 1, direction: '0', tag: '太咸' })
})
