import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { usePickStore } from '@/store/modules/pick'
import { dialogs } from '@/utils/dialog'
import { popups } from '@/utils/popup'
import { toast } from '@/utils/toast'
import { startDemo } from '../../../../demo/testing'
import { missingLines, pickedLines, tickedLines } from './goods'
import { useBatch } from './useBatch'

const texts = { hint: '请选择', question: '是否完成拣货？' }
let number: string
let batch: ReturnType<typeof useBatch>

/** Three orders are begun. */
beforeEach(async () => {
  document.body.innerHTML = '<div id="app"></div>'
  setActivePinia(createPinia())
  await startDemo()
  number = (await usePickStore().pickGetSubmit({ pick_status: '2' })).pickSn!
  batch = useBatch({ getNumber: () => number })
  await batch.open()
})

const goods = () => batch.shown.value!.data!
const lines = () => Object.values(goods()).flatMap(({ goodsArr }) => Object.values(goodsArr!))
const open = () => lines().filter(({ is_pick }) => !is_pick)
const isRead = (key: string) =>
  vi.waitFor(() => {
    if (batch.shown.value!.key !== key || !batch.shown.value!.data) throw new Error('not there')
  })
const turn = (key: string) => {
  batch.key.value = key
  return isRead(key)
}

async function confirm() {
  const done = batch.confirm(texts)
  await vi.waitFor(() => dialogs[0]!.buttons.at(-1)!.tap())
  await done
}

test('ticks stay on their page when another is shown, when goods are read again, and without a network', async () => {
  open()[0]!.is_checked = true
  const [{ name }] = tickedLines(goods()) as [{ name?: string }]
  const order = batch.pages.data![1]!.key
  await turn(order)
  expect(tickedLines(goods())).toEqual([])

  await turn('0')
  await batch.refresh()
  const call = vi.spyOn($api, 'call').mockRejectedValue({ message: '网络开小差' })
  await batch.open()
  await confirm()
  call.mockRestore()
  expect(tickedLines(goods())).toMatchObject([{ name }])
  await batch.open()
  expect(tickedLines(goods())).toMatchObject([{ name }])
})

test('what a colleague has picked meanwhile is not confirmed once more', async () => {
  const sent = vi.spyOn(usePickStore(), 'pickPickSubmit')
  const [first, second] = open()
  first!.is_checked = second!.is_checked = true
  const goods_arr = JSON.stringify([first])
  await usePickStore().pickPickSubmit({ pick_sn: number, goods_arr, pick_status: '2' })
  sent.mockClear()

  await confirm()
  expect(sent).not.toHaveBeenCalled()
  expect(toast.value?.text).toBe('商品有变动，请核对后再确认')
  expect(tickedLines(goods())).toMatchObject([{ name: second!.name }])

  await confirm()
  expect(JSON.parse(sent.mock.lastCall![0].goods_arr)).toMatchObject([{ name: second!.name }])
  await batch.confirm(texts)
  expect(toast.value?.text).toBe(texts.hint)
})

test('an order is confirmed under its own key, and the round goes on until nothing is left', async () => {
  const sent = vi.spyOn(usePickStore(), 'pickPickSubmit')
  const { key: order, title } = batch.pages.data![1]!
  await turn(order)
  expect(batch.canReport.value).toBe(false)
  for (const line of lines()) line.is_checked = true
  await confirm()
  expect(sent.mock.lastCall![0]).toMatchObject({ order_str: order, pick_sn: number })

  await isRead('0')
  await vi.waitFor(() => expect(batch.pages.data!.map((page) => page.title)).not.toContain(title))
  await batch.open()
  expect([batch.isEmpty.value, batch.pages.data!.length]).toEqual([false, 3])

  for (const line of open()) line.is_checked = true
  await confirm()
  expect(sent.mock.lastCall![0].order_str).toBe('')
  await vi.waitFor(() => expect(batch.isEmpty.value).toBe(true))
})

test('a report is sent as the sheet shows it, and can be sent again when it was refused', async () => {
  const line = open()[0]!
  line.is_checked = true
  void batch.report({ getLines: missingLines, hint: '请选择' })
  await vi.waitFor(() => expect(popups).toHaveLength(1))
  const { render, buttons } = popups[0]!.options.options as {
    render: [typeof line]
    buttons: [{ cb(): void }]
  }
  vi.spyOn($api, 'call').mockRejectedValueOnce({ message: '服务繁忙' })
  buttons[0].cb()
  await vi.waitFor(() => expect(toast.value?.text).toBe('服务繁忙'))
  expect(popups[0]!.isEnded).toBe(false)

  render[0].out_number = Number(line.number)
  buttons[0].cb()
  await vi.waitFor(() => expect(popups[0]?.isEnded ?? true).toBe(true))
  await vi.waitFor(() => expect(pickedLines(goods())).toMatchObject([{ name: line.name }]))
  expect(tickedLines(goods())).toEqual([])
})
