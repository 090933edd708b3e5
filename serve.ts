import { serveClient } from './demo/serve'

// `npm start` builds this file and runs it: it serves the client and a demo service.
const port = Number(process.env.PORT || 5173)
try {
  const { url } = await serveClient(`dist/${port}/client`, port, process.env.HOST || undefined)
  console.info(`Quelvor: ${url}`)
} catch (error) {
  if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error
  console.error(`Port ${port} is in use by another program: set PORT to a free one.`)
  process.exitCode = 1
}
