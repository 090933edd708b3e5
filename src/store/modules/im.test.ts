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
