// How fast the client stands, beside a bare page that fetches the same data and writes it as plain HTML.
// Both load in turn, with a cold cache and the CPU slowed 4 times; the figures are medians.
import { writeFileSync } from 'node:fs'
import { chromium } from 'playwright-core'
import { build } from 'vite'

const runs = Number(process.env.RUNS || 25)
const port = process.env.PORT || 5173
const folder = `dist/${port}/bench`
const phone = { width: 390, height: 844, deviceScaleFactor: 2, mobile: true }

await build({ mode: 'demo', logLevel: 'warn', build: { outDir: `${folder}/client` } })
await build({ mode: 'demo', logLevel: 'warn', build: { outDir: `${folder}/server`, ssr: 'e2e/bench.ts' } })
const { findBrowser, openTab, scenes, serveClient } = await import(`../${folder}/server/bench.js`)

const service = await serveClient(`${folder}/client`)
const browser = await chromium.launch({ executablePath: findBrowser() })
const median = (numbers) => numbers.sort((a, b) => a - b)[Math.floor(numbers.length / 2)]

/** Runs before the page's own scripts: the phone's records, and when what the user came for was drawn. */
function prepare(storage, selector) {
  if (!location.protocol.startsWith('http')) return
  for (const { name, value } of storage) localStorage.setItem(name, value)
  window.useful = new Promise((resolve) => {
    const look = () => {
      if (!document.querySelector(selector)) return requestAnimationFrame(look)
      requestAnimationFrame(() =>
        setTimeout(() => {
          const files = performance
            .getEntriesByType('resource')
            .filter(({ name }) => /\.(js|css)$/.test(name))
          const size = files.reduce((sum, file) => sum + file.encodedBodySize, 0) / 1000
          resolve({ time: performance.now(), size })
        }),
      )
    }
    look()
  })
}

async function visit(scene, storage, isBare) {
  const tab = await openTab(browser, phone)
  await tab.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await tab.send('Page.enable')
  const source = `(${prepare})(${JSON.stringify(storage)}, ${JSON.stringify(scene.ready)})`
  await tab.send('Page.addScriptToEvaluateOnNewDocument', { source })
  await tab.send('Page.navigate', { url: `${service.url}/${isBare ? 'bare.html' : `#${scene.path}`}` })
  const result = await tab.run(() => window.useful)
  if (!isBare && scene.after) Object.assign(result, await scene.after(tab))
  await tab.close()
  return result
}

let failed = false
for (const scene of scenes) {
  const storage = await scene.storage(service)
  writeFileSync(`${folder}/client/bare.html`, scene.bare)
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
