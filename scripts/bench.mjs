// Measures how much the first screens load, and how fast they are compared with a bare page that requests the same
// data and writes it as plain HTML: with an empty cache and the CPU slowed down 4 times. Then it measures how fast open
// screens respond on a usual phone, which is equally fast whatever machine this runs on.
// `npm run bench -- sizes` measures the sizes alone.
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
