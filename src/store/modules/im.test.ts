/*
 * Runs the chat store against a spied `$api.call`, with a fresh Pinia per test so that no state
 * carries over.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useImStore } from './im'

test('lists that the service sends as an empty text or record are empty', async () => {
  setActivePinia(createPinia())
  const im = useImStore()
  const call = vi.spyOn($api, 'call')
  call.mockResolvedValueOnce({ data: { custom_reply_seq: '' } })
  await im.getSetting()
  const channel = { velmora: { name: '外卖', data: {} } }
  call.mockResolvedValueOnce({ data: { channel, send_media_channel: { audio: '' } } })
  await im.init()
  expect([im.customReplySeq, im.channel.velmora?.data, im.sendMediaChannel.audio]).toEqual([[], [], []])
})

test('a chat and the message centre behind it ask for the shops once when the app comes back', async () => {
  setActivePinia(createPinia())
  const im = useImStore()
  const call = vi.spyOn($api, 'call').mockResolvedValue({ data: {} })
  // The spy may still hold the calls of the test before, which would spoil the counts below.
  call.mockClear()
  await Promise.all([im.init(), im.init()])
  expect(call).toHaveBeenCalledOnce()
  // The shared promise is dropped once it settles, so a later call sends a second request.
  await im.init()
  expect(call).toHaveBeenCalledTimes(2)
})
