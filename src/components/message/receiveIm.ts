/*
 * Parses a chat push if its data is a string, then passes it on by type through the event bus or
 * the chat store.
 */
import { useImStore } from '@/store/modules/im'
import type { ImPush } from '@/types/push'
import { eventBus } from '@/utils/eventBus'

/** Tells the chat pages of a message, and renews the counters. */
export function receiveIm(message: ImPush) {
  const im = useImStore()
  // A `null` payload, even as the JSON text `null`, becomes `{}`.
  const data = (typeof message.data === 'string' ? JSON.parse(message.data) : message.data) ?? {}
  switch (message.type) {
    case 'initiate_chat':
    case 'msg':
      eventBus.$emit('page_im_receive_im_msg', data)
      im.notify()
      break
    case 'read_msg':
      eventBus.$emit('receiveReadMsg', data)
      im.notify()
      break
    case 'notify':
      if (Number(im.setup.is_admin) > 0) im.notifyData = data
      else im.notify()
  }
}
