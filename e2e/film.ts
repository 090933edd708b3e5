import { readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer'

const width = 640
const height = 480

/** Films a QR code, for a browser that takes the film for its camera. Returns the browser's flags. */
export async function filmCode(text: string) {
  const encoder = fileURLToPath(import.meta.resolve('zxing-wasm/writer/zxing_writer.wasm'))
  prepareZXingModule({ overrides: { wasmBinary: readFileSync(encoder).buffer as ArrayBuffer } })
  const { symbol } = await writeBarcode(text, { format: 'QRCode' })

  const dot = Math.floor((height * 0.7) / symbol.height)
  const left = Math.floor((width - dot * symbol.width) / 2)
  const top = Math.floor((height - dot * symbol.height) / 2)
  // Brightness of every point, then two planes without colour at half the size.
  const frame = Buffer.alloc((width * height * 3) / 2, 235).fill(128, width * height)
  for (let y = 0; y < dot * symbol.height; y++) {
    for (let x = 0; x < dot * symbol.width; x++) {
      const isDark = !symbol.data[Math.floor(y / dot) * symbol.width + Math.floor(x / dot)]
      if (isDark) frame[(top + y) * width + left + x] = 16
    }
  }
  const film = join(tmpdir(), `quelvor-code-${process.pid}.y4m`)
  const header = Buffer.from(`YUV4MPEG2 W${width} H${height} F10:1 Ip A1:1 C420mpeg2\nFRAME\n`)
  writeFileSync(film, Buffer.concat([header, frame]))
  return [
    '--use-fake-device-for-media-stream',
    '--use-fake-ui-for-media-stream',
    `--use-file-for-fake-video-capture=${film}`,
  ]
}
