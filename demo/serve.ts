import type { AddressInfo } from 'node:net'
import { serve } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono, type Context } from 'hono'
import { compress } from 'hono/compress'
import { createDemo } from './demo'
import { createWorld } from './world'

/** Their names change with what is in them. */
function keepAssets(_path: string, { req, header }: Context) {
  if (req.path.startsWith('/assets/')) header('Cache-Control', 'max-age=31536000, immutable')
}

/** Serves a built client with a demo service of its own; port 0 takes any free one. */
export async function serveClient(folder: string, port = 0) {
  const world = createWorld()
  const program = new Hono()
    .use(compress())
    .route('/', createDemo(world))
    .use(serveStatic({ root: folder, onFound: keepAssets }))
  const server = serve({ fetch: program.fetch, port })
  await new Promise((resolve, reject) => server.once('listening', resolve).once('error', reject))

  return {
    url: `http://localhost:${(server.address() as AddressInfo).port}`,
    world,
    async close() {
      // Event streams would keep it open for ever.
      if ('closeAllConnections' in server) server.closeAllConnections()
      await new Promise((resolve) => server.close(resolve))
    },
  }
}
