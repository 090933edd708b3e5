// What the first screens load, and how fast the client stands beside a bare page that fetches the same data and writes
// it as plain HTML: with a cold cache and the CPU slowed 4 times. `npm run bench -- sizes` looks at the sizes alone.
import { build } from 'vite'

const folder = `dist/${process.env.PORT || 5173}/bench`
await build({ mode: 'demo', logLevel: 'warn', build: { outDir: `${folder}/client` } })
await build({ mode: 'demo', logLevel: 'warn', build: { outDir: `${folder}/server`, ssr: 'e2e/bench.ts' } })
const { bench } = await import(`../${folder}/server/bench.js`)
const isWithin = await bench(`${folder}/client`, {
  pairs: Number(process.env.RUNS || 15),
  onlySizes: process.argv.includes('sizes'),
})
process.exit(isWithin ? 0 : 1)
