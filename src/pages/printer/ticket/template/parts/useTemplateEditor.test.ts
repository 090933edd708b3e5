/*
 * Runs the template editor in a small app with a router in memory and a mocked API, and follows
 * saves that fail, get lost or overlap with other changes. `stored` is the template that the
 * service holds, `answer` decides how a read of it replies, and `saved` collects what was sent.
 * These variables are shared, so `beforeEach` resets them, and a test sets its own `stored` before
 * it calls `open`.
 */
import { createPinia } from 'pinia'
import { createApp, h } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { $api } from '@/api'
import { useAppStore } from '@/store/modules/app'
import type { TemplateModule } from '@/types/ticket'
import { dialogs } from '@/utils/dialog'
import { service } from '@/utils/service'
import { toast } from '@/utils/toast'
import { useTemplateEditor } from './useTemplateEditor'

/**
 * A picture that was chosen but not uploaded yet: its content is an object with a file. The line
 * bears the module's type as its name, since `pictureOf` looks for it there.
 */
const picture = (type: string): TemplateModule => {
  const content = { file: new File([], type), path: `blob:${type}` }
  const child = { [type]: { name: '', field: type, properties: { content, print_ratio: 50 } } }
  return { type, name: type, is_show: 1, sort: 0, child }
}

let stored: TemplateModule[]
let answer: () => unknown
let isLost: boolean
const saved: TemplateModule[][] = []
vi.spyOn($api, 'call').mockImplementation(async (path, fields) => {
  if (path === '/printer/getTemplate/') return { data: { tpl_model: await answer() } }
  saved.push(JSON.parse(String((fields as Record<string, unknown>).tpl_model)))
  // Thrown after the modules were recorded, like a save that arrived but whose answer was lost.
  if (isLost) throw { message: '网络开小差' }
  return {}
})

const elsewhere = { path: '/list', component: { render: () => null } }

async function open() {
  let editor!: ReturnType<typeof useTemplateEditor>
  // The composable needs a running setup, for the router and its unmount hook.
  const component = { setup: () => ((editor = useTemplateEditor()), () => null) }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/', component }, elsewhere],
  })
  createApp(() => h(RouterView))
    .use(createPinia())
    .use(router)
    .mount(document.createElement('div'))
  await router.push('/?type=order')
  await vi.waitFor(() => expect(editor.tplData.value).toHaveLength(stored.length))
  return { ...editor, router }
}

beforeEach(() => {
  saved.length = 0
  isLost = false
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
  // Two uploads in the first save and one in the second: the logo already has the text 'a' and is
  // skipped.
  expect(upload).toHaveBeenCalledTimes(3)
  expect(saved[0]!.map(({ type, child }) => child![type]!.properties.content)).toEqual(['a', 'b'])
})

test('a change that may have been saved is not left behind unasked, even if it is undone', async () => {
  stored = [{ ...picture('end'), child: {} }]
  // The leave guard lets everybody pass who isn't logged in.
  service.setAccountInfo({ token: 'a' })
  const editor = await open()
  const leave = async () => {
    await editor.router.push('/list')
    return editor.router.currentRoute.value.path
  }
  editor.delTpl(editor.tplData.value[0]!)
  isLost = true
  await editor.saveTpl()
  isLost = false
  // Now the modules equal the loaded ones again, so the lost answer alone makes the guard ask.
  editor.tplData.value[0]!.is_show = 1
  // Not awaited, because the navigation waits for the dialog.
  void leave()
  await vi.waitFor(() => expect(dialogs[0]?.title).toBe('修改未保存，确定要离开吗？'))
  dialogs[0]!.buttons[0]!.tap()
  await editor.saveTpl()
  expect(await leave()).toBe('/list')
})

test('what a colleague changes in a template meanwhile stays', async () => {
  const [end, no, remark] = ['end', 'no', 'remark'].map((type) => ({ ...picture(type), child: {} }))
  stored = [end!, no!, remark!]
  const editor = await open()
  editor.delTpl(editor.tplData.value[2]!)
  stored = [{ ...no!, name: '流水号' }, end!, { ...remark!, name: '备注' }]
  await editor.saveTpl()
  // The user moved nothing, so the colleague's order holds, and so does the new name of `no`.
  // `remark` was changed by the user and is sent whole, with its former name.
  expect(saved[0]).toMatchObject([
    { type: 'no', name: '流水号', sort: 1 },
    { type: 'end', sort: 2 },
    { type: 'remark', name: 'remark', is_show: false, sort: 3 },
  ])
})

test.each([false, true])(
  'changes made while a saved template comes back stay (saved: %s)',
  async (isSaved) => {
    stored = [{ ...picture('end'), child: {} }]
    const editor = await open()
    let arrive!: () => void
    const late = new Promise((resolve) => (arrive = () => resolve(stored)))
    // Each save reads the template before and after.
    const answers = [stored, late, stored]
    // The first save takes `stored` and then `late`, a second save the last `stored`. Further
    // reads never reply, so they can't affect the result.
    answer = () => answers.shift() ?? new Promise(() => {})
    await editor.saveTpl()
    editor.delTpl(editor.tplData.value[0]!)
    // Unsaved, the deletion itself keeps the late template out; saved, the newer clone does.
    if (isSaved) await editor.saveTpl()
    arrive()
    // A timer runs after the pending promises, so the late template has been handled by then.
    await new Promise((resolve) => setTimeout(resolve))
    expect(editor.tplData.value).toMatchObject([{ type: 'end', is_show: false }])
  },
)
