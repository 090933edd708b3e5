/*
 * Gives tests a browser whose camera shows barcodes. filmCodes encodes each text, picture turns
 * the symbol into one raw video frame, and the frames are written as a film that Chromium loops as
 * its camera. filmFlow makes that film once per worker, before the browser starts.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { chromium } from 'playwright-core'
import { inject } from 'vitest'
import { prepareZXingModule, writeBarcode, type WriteInputBarcodeFormat } from 'zxing-wasm/writer'
import { flow } from './harness'

type Code = [WriteInputBarcodeFormat, string]

const encoder = fileURLToPath(import.meta.resolve('zxing-wasm/writer/zxing_writer.wasm'))
// The encoder gets its WebAssembly from disk, before the first writeBarcode call; by default the
// library would fetch it over the network.
prepareZXingModule({ overrides: { wasmBinary: readFileSync(encoder).buffer as ArrayBuffer } })

const width = 640
const height = 480

/** `flow` in a browser whose microphone beeps and whose camera sees these codes in turn, over and over. */
export const filmFlow = (codes: Code[]) =>
  flow.extend({
    browser: [
      async ({}, use) => {
        const folder = mkdtempSync(join(tmpdir(), 'quelvor-film-'))
        const film = join(folder, 'codes.y4m')
        await filmCodes(film, codes)
        const browser = await chromium.launch({
          executablePath: inject('browser'),
          args: [
            '--use-fake-device-for-media-stream',
            '--use-fake-ui-for-media-stream',
            `--use-file-for-fake-video-capture=${film}`,
          ],
        })
        await use(browser)
        // The browser reads the film while it runs, so the folder goes last.
        await browser.close()
        rmSync(folder, { recursive: true })
      },
      { scope: 'worker' },
    ],
  })

/** Writes the codes as a film that Chromium's test camera plays. */
async function filmCodes(path: string, codes: Code[]) {
  // At five frames a second and one frame per code, each code is seen for 200 ms; two codes repeat
  // every 400 ms.
  const film = [Buffer.from(`YUV4MPEG2 W${width} H${height} F5:1 C420jpeg\n`)]
  for (const [format, text] of codes) {
    const { symbol, error } = await writeBarcode(text, { format })
    if (error) throw new Error(`${format} ${text}: ${error}`)
    film.push(Buffer.from('FRAME\n'), picture(symbol))
  }
  writeFileSync(path, Buffer.concat(film))
}

/** A film frame with the code in the middle: the brightness of all pixels, then two colourless planes. */
function picture(symbol: { width: number; height: number; data: Uint8ClampedArray }) {
  // 307,200 brightness bytes start at 235, white, followed by 153,600 bytes of 128, which means no
  // colour.
  const points = Buffer.alloc((width * height * 3) / 2, 128).fill(235, 0, width * height)
  // A whole factor keeps all modules equally wide. A symbol of 29 by 29 gets min(15.4, 11.5), so
  // 11, and fills 319 pixels from left 160 and top 80.
  const scale = Math.floor(Math.min((width * 0.7) / symbol.width, (height * 0.7) / symbol.height))
  const left = Math.floor((width - symbol.width * scale) / 2)
  const top = Math.floor((height - symbol.height * scale) / 2)
  for (let y = 0; y < symbol.height * scale; y++) {
    for (let x = 0; x < symbol.width * scale; x++) {
      // The symbol has one byte per pixel, zero being dark. Dividing by the scale maps each film
      // pixel back to it.
      const isDark = !symbol.data[Math.floor(y / scale) * symbol.width + Math.floor(x / scale)]
      if (isDark) points[(top + y) * width + left + x] = 16
    }
  }
  return points
}
