import { existsSync, readFileSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { serve } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono, type Context } from 'hono'
import { compress } from 'hono/compress'
import { createDemo } from './demo'
import { createWorld } from './world'

/** The headers for the client's page, from the file that the build writes beside the client's folder. */
function pageHeaders(folder: string) {
  const file = `${folder}.headers`
  const lines = existsSync(file) ? readFileSync(file, 'utf8') : ''
  return [...lines.matchAll(/^([\w-]+): (.+)$/gm)].map(([, name = '', value]) => [name, value] as const)
}

/** Serves the client's files with the headers that a real server should send, too. */
function clientFiles(folder: string) {
  const headers = pageHeaders(folder)
  const onFound = (path: string, { req, header }: Context) => {
    // The names of these files change with their content, so browsers may keep them for ever.
    if (req.path.startsWith('/assets/')) header('Cache-Control', 'max-age=31536000, immutable')
    if (path.endsWith('index.html')) for (const [name, value] of headers) header(name, value)
  }
  return serveStatic({ root: folder, onFound })
}

/**
 * Serves a built client together with a new demo service. Port 0 takes any free port. Other machines can only
 * reach the service, and the switches that control it, if `host` is an address that is open to them.
 */
export async function serveClient(folder: string, port = 0, host = '127.0.0.1') {
  const world = createWorld()
  const program = new Hono().use(compress()).route('/', createDemo(world)).use(clientFiles(folder))
  const server = serve({ fetch: program.fetch, port, hostname: host })
  await new Promise((resolve, reject) => server.once('listening', resolve).once('error', reject))

  const name = ['127.0.0.1', '0.0.0.0'].includes(host) ? 'localhost' : host
  return {
    url: `http://${name}:${(server.address() as AddressInfo).port}`,
    world,
    async close() {
      // Open event streams would keep the server from closing.
      if ('closeAllConnections' in server) server.closeAllConnections()
      await new Promise((resolve) => server.close(resolve))
    },
  }
}
