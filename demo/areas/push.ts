import { streamSSE } from 'hono/streaming'
import { writeJson } from '@/utils/data'
import { withOrigin } from '../files'
import { area } from '../service'

/** The event stream that stands for the phone's push service. */
export default area(({ app }, world) => {
  app.get('/demo/push', (context) => {
    const { origin } = new URL(context.req.url)
    return streamSSE(context, async (stream) => {
      const stop = world.listen(context.req.query('cid') ?? '', (payload) => {
        stream.writeSSE({ data: writeJson({ payload: withOrigin(payload, origin) }) }).catch(() => {})
      })
      stream.onAbort(stop)
      // A sign of life keeps proxies from closing the stream.
      while (!stream.aborted) {
        await stream.writeSSE({ event: 'alive', data: '' })
        await stream.sleep(20_000)
      }
    })
  })
})
