/*
 * Checks how the picture field and the document field treat a user's choice, with the album,
 * camera, compression and upload all faked. `source` decides which entry of the action sheet gets
 * chosen, and the name of a photo decides how the faked compression treats it. `add` mounts a
 * fresh field, taps its button and returns what the field last reported. Toast, dialogs and device
 * settings are shared by the tests, so what one test changes there has to be put back before the
 * next.
 */
import { createApp } from 'vue'
import { createPinia } from 'pinia'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { Config } from '@/config'
import type { Picture } from '@/types/picture'
import { platform } from '@/platform'
import { useAppStore } from '@/store/modules/app'
import { dialogs } from '@/utils/dialog'
import { toast } from '@/utils/toast'
import Upload from './Upload.vue'
import UploadImg from './UploadImg.vue'

/**
 * Text of the entry that the faked action sheet picks. With null no entry matches, so the sheet
 * answers null, as if dismissed.
 */
let source: string | null
vi.mock('@/composables/pickers', () => ({
  actionSheet: async ({ items }: { items: { text: string }[] }) =>
    items.find(({ text }) => text === source) ?? null,
}))
vi.mock('@/utils/image', () => ({
  compressor: async (file: File) => {
    // Rejects with a plain object that has only a `message`, not an `Error`.
    if (file.name === 'broken') throw { message: 'unreadable' }
    // The first picture takes the longest to compress.
    await new Promise((done) => setTimeout(done, file.name === 'a' ? 20 : 0))
    return file
  },
}))

const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
const stepBack = vi.spyOn(router, 'back')
/**
 * The name ends up in the path as well, so the expected results can be told apart: "a" becomes
 * "blob:a".
 */
const photo = (name: string) => ({ file: new File([name], name), path: `blob:${name}` })
const held = [{ url: 'https://example.com/1.jpg' }, { url: 'https://example.com/2.jpg' }]

/**
 * Mounts a field with `props` on top of the defaults and taps its button, if there is one.
 * `button` is null when the field offers none, and `paths` is undefined when `onInput` was not
 * called.
 */
async function add(props: Record<string, unknown>) {
  const onInput = vi.fn<(pictures: Picture[]) => void>()
  const onCancelUpload = vi.fn()
  const root = document.createElement('div')
  createApp(Upload, { uploadType: 0, onInput, onCancelUpload, ...props })
    .use(createPinia())
    .use(router)
    .mount(root)
  const button = root.querySelector<HTMLElement>('.add')
  // Faked, so that the pictures are ready in time on a busy machine, too.
  vi.useFakeTimers()
  button?.click()
  // 40 ms cover the 20 ms that picture "a" takes. The async variant also lets promises settle
  // between the timers.
  await vi.advanceTimersByTimeAsync(40)
  vi.useRealTimers()
  // Only the last report counts. New pictures are known by their `path`, those already held have
  // just a `url`.
  return { button, onCancelUpload, paths: onInput.mock.lastCall?.[0].map(({ path, url }) => path ?? url) }
}

// A toast left by an earlier test could satisfy the next one, so it is cleared first.
beforeEach(() => {
  toast.value = undefined
  source = '从手机相册选择'
})

describe('Upload', () => {
  // With two pictures held and five allowed, the album is asked for 5 - 2 = 3.
  it.each([
    ['the free places', { value: held, maxCount: 5 }, 3],
    ['one when only single pictures are wanted', { multiple: false }, 1],
  ])('asks the album for %s', async (_, props, room) => {
    const pick = vi.spyOn(platform.photos, 'pick').mockResolvedValue([])
    await add(props)
    expect(pick).toHaveBeenCalledWith(room)
  })

  it('adds pictures in the order chosen and tells of one that can not be read', async () => {
    vi.spyOn(platform.photos, 'pick').mockResolvedValue(['a', 'broken', 'b'].map(photo))
    const { paths } = await add({ value: held })
    // "b" is compressed before "a", so this fails if pictures are added in the order in which they
    // get ready.
    expect(paths).toEqual([held[0].url, held[1].url, 'blob:a', 'blob:b'])
    expect(toast.value?.text).toMatch(/^图片/)
  })

  it('never holds more than allowed, and offers no button when full or fixed', async () => {
    // The faked album returns three pictures however many it is asked for, so the field itself has
    // to cut them down to the one free place.
    vi.spyOn(platform.photos, 'pick').mockResolvedValue(['a', 'b', 'c'].map(photo))
    expect((await add({ value: held, maxCount: 3 })).paths).toEqual([held[0].url, held[1].url, 'blob:a'])
    expect((await add({ value: held, maxCount: 2 })).button).toBeNull()
    expect((await add({ deletable: false })).button).toBeNull()
  })

  it('reports a choice that was dismissed', async () => {
    source = null
    const { onCancelUpload, paths } = await add({})
    expect(onCancelUpload).toHaveBeenCalledOnce()
    expect(paths).toBeUndefined()
  })

  it('says why the camera failed and stays usable', async () => {
    source = '拍摄'
    vi.spyOn(platform.photos, 'take').mockRejectedValue({ message: '没有相机权限' })
    expect((await add({})).paths).toBeUndefined()
    expect(toast.value?.text).toBe('没有相机权限')
  })

  it.each([
    ['拍摄', 'CAMERA', '相机'],
    ['从手机相册选择', 'READ_EXTERNAL_STORAGE', '相册'],
  ])('%s also asks for the permission %s; who declines keeps the form', async (...about) => {
    const [chosen, permission, name] = about
    source = chosen
    // This flag is shared with the other tests, so it is switched off again at the end.
    Config.device.isIOS = true
    vi.spyOn(platform.photos, 'take').mockResolvedValue(photo('a'))
    vi.spyOn(platform.photos, 'pick').mockResolvedValue([photo('a')])
    const state = vi.spyOn(platform.system, 'permission').mockResolvedValue('denied')
    // The picture is added although the permission state is "denied"; the dialog comes in addition
    // to it.
    expect((await add({})).paths).toEqual(['blob:a'])
    expect(state).toHaveBeenCalledWith(permission)
    expect(dialogs.map(({ title }) => title)).toEqual([`${name}权限已被拒绝，请手动前往设置`])
    dialogs[0].buttons.find(({ text }) => text === '取消')!.tap()
    // Gives the closing of the dialog one turn of the real timers, which `add` has switched back
    // on.
    await new Promise((done) => setTimeout(done))
    expect(dialogs).toHaveLength(0)
    expect(stepBack).not.toHaveBeenCalled()
    Config.device.isIOS = false
  })
})

it('a document that was not stored gives way to the former one', async () => {
  const root = document.createElement('div')
  createApp(UploadImg, { fileList: ['former.jpg'] })
    .use(createPinia())
    .mount(root)
  // Called outside a component, `useAppStore` takes the active Pinia, which `use(createPinia())`
  // has set above. Before that there would be no store to spy on.
  vi.spyOn(useAppStore(), 'upload').mockRejectedValue({ message: '图片太大' })
  const input = root.querySelector('input')!
  // `files` accepts only a `FileList` by assignment, so the property is redefined to hold a plain
  // array.
  Object.defineProperty(input, 'files', { value: [photo('new').file] })
  input.dispatchEvent(new Event('change'))
  await vi.waitFor(() => expect(toast.value?.text).toBe('图片太大'))
  expect(root.querySelector('img')!.getAttribute('src')).toBe('former.jpg')
  expect(root.textContent).not.toContain('重新上传')
})
