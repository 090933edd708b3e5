import { area } from '../service'

/** Takes the client's usage records and error reports, and shows them to tests. */
export default area(({ app }) => {
  const records: unknown[] = []
  app.post('/demo/telemetry', async (context) => {
    records.push(...(await context.req.json<unknown[]>()))
    return context.body(null, 204)
  })
  app.get('/demo/telemetry', (context) => context.json(records))
})
