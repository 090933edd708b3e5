/*
 * Shows the camera's picture in a host element and looks for one barcode in it. `openScanner`
 * loads the decoder, opens the camera and returns a scanner whose `read` copies video frames to a
 * canvas, decodes them and repeats until a code in a wanted format appears. `read` and `close`
 * share `isClosed`, which ends the loop.
 */
import { prepareZXingModule, purgeZXingModule, readBarcodes, type ReadResult } from 'zxing-wasm/reader'
import decoderUrl from 'zxing-wasm/reader/zxing_reader.wasm?url'
import { PlatformError, REFUSED, UNSUPPORTED } from './error'
import type { CodeFormat, Scanner } from './views'

const decoderFormats = {
  qr: 'QRCode',
  ean13: 'EAN13',
  code128: 'Code128',
  upcA: 'UPCA',
  upcE: 'UPCE',
} as const

const overrides = { locateFile: () => decoderUrl }
/**
 * Milliseconds of rest after a picture without a result, which leaves the page time for other
 * work.
 */
const pauseBetweenPictures = 80

async function loadDecoder() {
  try {
    await prepareZXingModule({ overrides, fireImmediately: true })
  } catch {
    // Drops the failed load that the library keeps, so that the next attempt starts afresh.
    purgeZXingModule()
    throw new PlatformError(REFUSED, '扫码组件加载失败，请检查网络')
  }
}

async function openCamera() {
  const picture = { facingMode: 'environment', width: { ideal: 1280 }, height: { ideal: 720 } }
  try {
    return await navigator.mediaDevices.getUserMedia({ video: picture })
  } catch {
    throw new PlatformError(REFUSED, '无法打开摄像头，请检查相机权限')
  }
}

/**
 * The decoder reports both kinds of UPC code as 13 digits of an EAN. The client wants the digits as they are
 * printed under the bars.
 */
function describe({ format: found, text, extra }: ReadResult, formats: CodeFormat[]) {
  if (found === 'UPCE') return { format: 'upcE' as const, code: (JSON.parse(extra) as { UPCE: string }).UPCE }
  // With 'upcA' wanted, '0012345678905' becomes '012345678905'. Without it, an EAN13 result keeps
  // all 13 digits and is matched below.
  if (text.startsWith('0') && formats.includes('upcA') && (found === 'UPCA' || found === 'EAN13'))
    return { format: 'upcA' as const, code: text.slice(1) }
  const format = formats.find((name) => decoderFormats[name] === found)
  return format && { format, code: text }
}

export async function openScanner(host: HTMLElement, formats: CodeFormat[]): Promise<Scanner> {
  // The decoder comes first, so if it fails to load, no camera has been switched on.
  await loadDecoder()
  const stream = await openCamera()
  const [track] = stream.getVideoTracks()
  let isClosed = false

  const video = document.createElement('video')
  Object.assign(video, { srcObject: stream, muted: true, playsInline: true, autoplay: true })
  video.style.cssText = 'display: block; width: 100%; height: 100%; object-fit: cover'
  host.append(video)

  const canvas = document.createElement('canvas')
  const context = canvas.getContext('2d', { willReadFrequently: true })!

  async function readPicture() {
    const { videoWidth: width, videoHeight: height } = video
    // The width is 0 until the video has its first data, and an empty canvas area can't be read.
    if (!width) return undefined
    // Setting the size clears and reallocates the canvas, so it happens only when the video's size
    // changes.
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height })
    context.drawImage(video, 0, 0)
    const [result] = await readBarcodes(context.getImageData(0, 0, width, height), {
      formats: formats.map((format) => decoderFormats[format]),
      maxNumberOfSymbols: 1,
    })
    return result && describe(result, formats)
  }

  return {
    async read() {
      while (!isClosed) {
        if (track.readyState === 'ended') throw new PlatformError(REFUSED, '摄像头已断开')
        const found = await readPicture()
        // `close` may have run while the picture was being decoded; its result is then dropped.
        if (found && !isClosed) return found
        await new Promise((next) => setTimeout(next, pauseBetweenPictures))
      }
      // After `close` the promise stays pending, so the waiting caller gets neither a code nor an
      // error.
      return new Promise(() => {})
    },

    async torch(on) {
      const { torch } = track.getCapabilities() as { torch?: boolean }
      if (!torch) throw new PlatformError(UNSUPPORTED, '设备不支持闪光灯')
      await track.applyConstraints({ advanced: [{ torch: on } as MediaTrackConstraintSet] })
    },

    close() {
      isClosed = true
      track.stop()
      video.remove()
    },
  }
}
