import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { createRouter, createWebHashHistory } from 'vue-router'
import { $api } from '@/api'
import { useControlForm } from './useControlForm'

interface Rule {
  id: number
  shop_ids: (string | number)[]
  rate?: string
}

async function openForm(address: string) {
  const routes = ['/form', '/rules'].map((path) => ({ path, name: path.slice(1), component: {} }))
  const router = createRouter({ history: createWebHashHistory(), routes })
  await router.push(address)
  let form!: ReturnType<typeof useControlForm<Rule>>
  createApp({
    setup() {
      form = useControlForm<Rule>({
        info: '/info/',
        save: '/save/',
        list: 'rules',
        title: '规则',
        made: { id: 0, shop_ids: [] },
        steps: [],
      })
      return () => null
    },
  })
    .use(router)
    .mount(document.createElement('div'))
  return form
}

test.each([
  // Fields that the form doesn't know are sent back; objects are left out, as a form field can't hold them.
  [
    '/form?id=7',
    { shop_ids: '3,,12', rate: undefined, note: 'a', log: {} },
    { id: '7', shop_ids: ['3', '12'], rate: '', note: 'a' },
  ],
  // `rate` isn't part of a new record, so it isn't sent unless the user types it.
  ['/form', undefined, { id: 0, shop_ids: [] }],
])('%s saves what it was given', async (address, data, sent) => {
  const call = vi.spyOn($api, 'call').mockResolvedValue({ errno: 1, data })
  const form = await openForm(address)
  await vi.waitFor(() => expect(form.record.data).toBeDefined())
  await form.save()
  expect(call.mock.lastCall).toEqual([expect.stringMatching(/\/save\/$/), sent])
})
