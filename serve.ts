import { serveClient } from './demo/serve'

// What `npm start` runs once it is built: the client beside a demo service.
const port = Number(process.env.PORT || 5173)
const { url } = await serveClient(`dist/${port}/client`, port)
console.info(`Quelvor: ${url}`)
