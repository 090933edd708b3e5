/*
 * Mounts a list and a form and answers their requests by hand, to see when the list is read again.
 * The mocked `DAL.call` holds a request open until `answer` ends it, so a test can change pages or
 * close a sheet in between. `renew` counts the reads.
 */
import { createApp, h, KeepAlive, nextTick, ref, type App } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { DAL } from '@/api/DAL'
import { openSheet, popups, type Sheet } from '@/utils/popup'
import { useFresh } from './useFresh'
import { sendFrom } from './sendButtons'
import { useSubmit } from './useSubmit'

const renew = vi.fn()
/**
 * A timer runs after the promise callbacks that are already waiting, so these have finished by
 * then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

/** The current page. Only the page "list" stays alive behind another one. */
const page = ref('list')
/**
 * Belongs to the page whose setup ran last. Going back to the kept list doesn't run its setup
 * again.
 */
let submit: ReturnType<typeof useSubmit>['submit']
const list = { name: 'list', setup: () => (useFresh(renew), (submit = useSubmit().submit), () => null) }
const form = { name: 'editor', setup: () => ((submit = useSubmit().submit), () => null) }
let app: App

async function show(name: string) {
  page.value = name
  await nextTick()
  await settle()
}

const LOST = { message: '网络开小差' }
/** Replies to the last call in place of the service. */
let answer: (reply?: object) => Promise<unknown>
const send = () => $api.call('/account/submit/')

beforeEach(async () => {
  document.body.innerHTML = '<div id="app"></div>'
  vi.spyOn(DAL, 'call').mockImplementation(
    () =>
      new Promise((resolve, reject) => {
        answer = (reply = { errno: 1 }) => ((reply === LOST ? reject : resolve)(reply), settle())
      }),
  )
  app = createApp(() => h(KeepAlive, { include: ['list'] }, () => h(page.value === 'list' ? list : form)))
  app.mount(document.createElement('div'))
  await show('list')
  renew.mockClear()
})
afterEach(() => app.unmount())

const answers = {
  'is done': undefined,
  'is refused': { errno: 2, message: '已被他人修改' },
  'gets lost': LOST,
}

test.each(Object.entries(answers))(
  'who steps back from a form before its answer sees what it %s',
  async (_how, reply) => {
    await show('form')
    void submit(send)
    await show('list')
    // Forgets a read caused by the return itself, so that only the answer counts below.
    renew.mockClear()
    await answer(reply)
    expect(renew).toHaveBeenCalledOnce()
  },
)

test.each(Object.entries(answers))(
  'a list learns that what a sheet has sent %s, though the sheet is gone',
  async (_how, reply) => {
    let sheet!: Sheet<unknown>
    let confirm = () => {}
    // Closing rejects this promise with 'close'; the catch turns that into a value to compare.
    const left = openSheet((opened) => {
      sheet = opened
      confirm = sendFrom(opened, send).confirm
      return { component: { render: () => null } }
    }).catch((by) => by)
    confirm()
    sheet.close()
    expect(await left).toBe('close')
    expect(renew).not.toHaveBeenCalled()
    await answer(reply)
    expect(renew).toHaveBeenCalledOnce()
    // The array is shared by the tests, so it is emptied for the next one.
    popups.length = 0
  },
)

test('whoever sends from the list reads it himself, but after a refusal it is read for him', async () => {
  void submit(send)
  await answer()
  expect(renew).not.toHaveBeenCalled()
  // The client itself refuses here: nothing was sent.
  await submit(() => Promise.reject({ message: '请填写名称' }))
  expect(renew).not.toHaveBeenCalled()
  void submit(send)
  await answer(answers['is refused'])
  expect(renew).toHaveBeenCalledOnce()
})

test('a list that a button leads to is not read twice, nor one that is not on show', async () => {
  await show('form')
  // The list comes on show while the sent function is still running. Showing it and finishing must
  // add up to one read.
  const sent = submit(async () => {
    await send()
    page.value = 'list'
    await nextTick()
  })
  await answer()
  await sent
  await settle()
  expect(renew).toHaveBeenCalledOnce()

  await show('form')
  void submit(send)
  await answer(answers['is refused'])
  // Nothing was cleared since the read above, so still one call means that the refusal read
  // nothing while the form was on show.
  expect(renew).toHaveBeenCalledOnce()
})
