import { createPinia } from 'pinia'
import { createApp, h } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { $api } from '@/api'
import { useAppStore } from '@/store/modules/app'
import type { TemplateModule } from '@/types/ticket'
import { toast } from '@/utils/toast'
import { useTemplateEditor } from './useTemplateEditor'

const picture = (type: string): TemplateModule => {
  const content = { file: new File([], type), path: `blob:${type}` }
  const child = { [type]: { name: '', field: type, properties: { content, print_ratio: 50 } } }
  return { type, name: type, is_show: 1, sort: 0, child }
}

let stored: TemplateModule[]
let answer: () => unknown
const saved: TemplateModule[][] = []
vi.spyOn($api, 'call').mockImplementation(async (path, fields) => {
  if (path === '/printer/getTemplate/') return { data: { tpl_model: await answer() } }
  saved.push(JSON.parse(String((fields as Record<string, unknown>).tpl_model)))
  return {}
})

async function open() {
  let editor!: ReturnType<typeof useTemplateEditor>
  const component = { setup: () => ((editor = useTemplateEditor()), () => null) }
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component }] })
  createApp(() => h(RouterView))
    .use(createPinia())
    .use(router)
    .mount(document.createElement('div'))
  await router.push('/?type=order')
  await vi.waitFor(() => expect(editor.tplData.value).toHaveLength(stored.length))
  return editor
}

beforeEach(() => {
  saved.length = 0
  stored = [picture('logo'), picture('picture')]
  answer = () => stored
})

test('a picture that could not be stored stops the save, and only it is sent again', async () => {
  const editor = await open()
  const upload = vi.spyOn(useAppStore(), 'upload')
  upload.mockResolvedValueOnce({ data: { url: 'a' } }).mockRejectedValueOnce({ message: '图片太大' })
  await editor.saveTpl()
  expect([saved, toast.value?.text]).toEqual([[], '图片太大'])

  upload.mockResolvedValueOnce({ data: { url: 'b' } })
  await editor.saveTpl()
  expect(upload).toHaveBeenCalledTimes(3)
  expect(saved[0]!.map(({ type, child }) => child![type]!.properties.content)).toEqual(['a', 'b'])
})

test.each([false, true])(
  'changes made while a saved template comes back stay (saved: %s)',
  async (isSaved) => {
    stored = [{ ...picture('end'), child: {} }]
    const editor = await open()
    let arrive!: () => void
    answer = () => new Promise((resolve) => (arrive = () => resolve(stored)))
    await editor.saveTpl()
    editor.delTpl(editor.tplData.value[0]!)
    answer = () => new Promise(() => {})
    if (isSaved) await editor.saveTpl()
    arrive()
    await new Promise((resolve) => setTimeout(resolve))
    expect(editor.tplData.value).toMatchObject([{ type: 'end', is_show: false }])
  },
)
