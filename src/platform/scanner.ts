import { prepareZXingModule, purgeZXingModule, readBarcodes } from 'zxing-wasm/reader'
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
const pauseBetweenPictures = 80

async function loadDecoder() {
  try {
    await prepareZXingModule({ overrides, fireImmediately: true })
  } catch {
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

export async function openScanner(host: HTMLElement, formats: CodeFormat[]): Promise<Scanner> {
  await loadDecoder()
  const stream = await openCamera()
  const [track] = stream.getVideoTracks()
  let isClosed = false

  const video = document.createElement('video')
  Object.assign(video, { srcObject: stream, muted: true, playsInline: true, autoplay: true })
  video.style.cssText = 'display: block; width: 100%; height: 100%; object-fit: cover'
  host.append(video)

  const canvas = new OffscreenCanvas(1, 1)
  const context = canvas.getContext('2d', { willReadFrequently: true })!

  async function readPicture() {
    const { videoWidth: width, videoHeight: height } = video
    if (!width) return undefined
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height })
    context.drawImage(video, 0, 0)
    const [found] = await readBarcodes(context.getImageData(0, 0, width, height), {
      formats: formats.map((format) => decoderFormats[format]),
      maxNumberOfSymbols: 1,
    })
    return found
  }

  return {
    async read() {
      while (!isClosed) {
        if (track.readyState === 'ended') throw new PlatformError(REFUSED, '摄像头已断开')
        const found = await readPicture()
        const format = formats.find((name) => decoderFormats[name] === found?.format)
        if (found && format && !isClosed) return { format, code: found.text }
        await new Promise((next) => setTimeout(next, pauseBetweenPictures))
      }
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
