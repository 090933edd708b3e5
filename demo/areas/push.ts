import { streamSSE } from 'hono/streaming'
import { area } from '../service'

/** The event stream that stands for the phone's push service. */
export default area(({ app }, world) => {
  app.get('/demo/push', (context) =>
    streamSSE(context, async (stream) => {
      const stop = world.listen(context.req.query('cid') ?? '', (payload) => {
        stream.writeSSE({ data: JSON.stringify({ payload }) }).catch(() => {})
      })
      stream.onAbort(stop)
      // A sign of life keeps proxies from closing the stream.
      while (!stream.aborted) {
        await stream.writeSSE({ event: 'alive', data: '' })
        await stream.sleep(20_000)
      }
    }),
  )
})
