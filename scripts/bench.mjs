// How fast the client stands, beside a bare page that fetches the same data and writes it as plain HTML.
// Both load in turn, with a cold cache and the CPU slowed 4 times; the figures are medians.
import { chromium } from 'playwright-core'
import { build } from 'vite'

const runs = Number(process.env.RUNS || 25)
const port = process.env.PORT || 5173
const folder = `dist/${port}/bench`
const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true, deviceScaleFactor: 2 }

await build({ mode: 'demo', logLevel: 'warn', build: { outDir: `${folder}/client` } })
await build({ mode: 'demo', logLevel: 'warn', build: { outDir: `${folder}/server`, ssr: 'e2e/bench.ts' } })
const { findBrowser, scenes, serveClient } = await import(`../${folder}/server/bench.js`)

const service = await serveClient(`${folder}/client`)
const browser = await chromium.launch({ executablePath: findBrowser() })
const median = (numbers) => numbers.sort((a, b) => a - b)[Math.floor(numbers.length / 2)]

/** Opens a page once and tells when what the user came for was drawn. */
async function visit(scene, storage, isBare) {
  const context = await browser.newContext({
    ...phone,
    storageState: { cookies: [], origins: [{ origin: service.url, localStorage: storage }] },
  })
  const page = await context.newPage()
  await page.route('**/bare.html', (route) => route.fulfill({ contentType: 'text/html', body: scene.bare }))
  const tools = await context.newCDPSession(page)
  await tools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await page.addInitScript((selector) => {
    const look = () => {
      if (!document.querySelector(selector)) return requestAnimationFrame(look)
      requestAnimationFrame(() =>
        setTimeout(() => {
          const files = performance
            .getEntriesByType('resource')
            .filter(({ name }) => /\.(js|css)$/.test(name))
          const size = files.reduce((sum, file) => sum + file.encodedBodySize, 0) / 1000
          window.useful = { time: performance.now(), size }
        }),
      )
    }
    look()
  }, scene.ready)
  await page.goto(isBare ? `${service.url}/bare.html` : `${service.url}/#${scene.path}`, {
    waitUntil: 'commit',
  })
  const result = await (await page.waitForFunction(() => window.useful)).jsonValue()
  if (!isBare && scene.after) {
    // A page whose requests are watched sends them late.
    await page.unroute('**/bare.html')
    Object.assign(result, await scene.after(page))
  }
  await context.close()
  return result
}

let failed = false
for (const scene of scenes) {
  const storage = await scene.storage(service)
  const own = []
  const bare = []
  for (let run = 0; run < runs; run++) {
    own.push(await visit(scene, storage, false))
    bare.push(await visit(scene, storage, true))
  }
  const figures = { ratio: median(own.map((run) => run.time)) / median(bare.map((run) => run.time)) }
  for (const name of Object.keys(own[0])) figures[name] = median(own.map((run) => run[name]))
  console.info(`\n${scene.name}`)
  for (const [name, value] of Object.entries(figures)) {
    const limit = scene.limits[name]
    const isOver = limit !== undefined && value > limit
    failed ||= isOver
    const unit = { ratio: '× the bare page', size: 'kB of JavaScript and CSS', time: 'ms' }[name] ?? name
    console.info(
      `  ${value.toFixed(1)} ${unit}${limit === undefined ? '' : ` (at most ${limit})${isOver ? '  ← over' : ''}`}`,
    )
  }
}
await browser.close()
await service.close()
process.exit(failed ? 1 : 0)
