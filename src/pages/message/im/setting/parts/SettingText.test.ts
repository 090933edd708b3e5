/*
 * Mounts the settings field on a real store and answers the service's calls out of order. The
 * calls are numbered as they are made: 0 and 1 read the setting, 2 saves it, 3 reads it again.
 * They are answered as 0, 2, 1, 3, with typing in between, so that an old reply meets newer text.
 */
import { createApp, h, nextTick } from 'vue'
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useImStore } from '@/store/modules/im'
import { isLoading } from '@/utils/toast'
import SettingText from './SettingText.vue'

/** Holds back the service's answers until the test gives them. */
function holdCalls() {
  const answers: ((data?: object) => void)[] = []
  vi.spyOn($api, 'call').mockImplementation(
    () => new Promise((resolve) => answers.push((data) => resolve({ errno: 1, data } as never))),
  )
  return answers
}

test('neither what is typed nor what is saved is lost by a reply that comes late', async () => {
  const pinia = createPinia()
  setActivePinia(pinia)
  const im = useImStore()
  im.setting = { auto_reply_tpl: '稍等' }
  const root = document.createElement('div')
  createApp(() => h(SettingText, { field: 'auto_reply_tpl', placeholder: '' }))
    .use(pinia)
    .mount(root)
  const area = root.querySelector('textarea')!
  const button = () => root.querySelector('button')!
  const type = async (text: string) => {
    area.value = text
    area.dispatchEvent(new Event('input'))
    await nextTick()
  }
  const answers = holdCalls()

  void im.getSetting()
  await type('马上就来')
  const late = im.getSetting()
  answers[0]!({ setting: { auto_reply_tpl: '您好' } })
  await vi.waitFor(() => expect(im.setting.auto_reply_tpl).toBe('您好'))
  await nextTick()
  // The store has taken the reply, but the text typed before it must stay in the field.
  expect(area.value).toBe('马上就来')

  button().click()
  expect(isLoading.value).toBe(true)
  // Typed while the save is under way: the store must end with the text that was sent, the field
  // with this longer one.
  await type('马上就来！')
  answers[2]!()
  await vi.waitFor(() => expect([im.setting.auto_reply_tpl, isLoading.value]).toEqual(['马上就来', false]))
  answers[1]!({ setting: { auto_reply_tpl: '您好' } })
  // Read 1 was asked before the save, so its old text must not reach the store; a fourth call
  // shows that the setting is asked for again.
  await vi.waitFor(() => expect(answers).toHaveLength(4))
  expect(im.setting.auto_reply_tpl).toBe('马上就来')
  answers[3]!({ setting: { auto_reply_tpl: '马上就来' } })
  await late
  await nextTick()
  expect(im.setting.auto_reply_tpl).toBe('马上就来')
  expect([area.value, button().textContent]).toEqual(['马上就来！', '保存'])
})
