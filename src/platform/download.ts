/*
 * Downloads a file into a Blob, reporting progress as its bytes pass through, and turns failures
 * into `PlatformError`.
 */
import { PlatformError } from './error'

export async function download(url: string, onProgress: (percent: number) => void = () => {}) {
  const reply = await fetch(url).catch(() => undefined)
  if (!reply?.ok || !reply.body) throw new PlatformError(reply?.status ?? 0, '下载失败')

  // A missing header gives 0, and then only the final 100 is reported.
  const total = Number(reply.headers.get('content-length'))
  let loaded = 0
  const counter = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(chunk, output) {
      loaded += chunk.length
      // `content-length` is the compressed size, so the unpacked bytes counted here can exceed it.
      if (total) onProgress(Math.min(100, Math.floor((loaded / total) * 100)))
      // Passes the bytes on; otherwise the file would be empty.
      output.enqueue(chunk)
    },
  })
  try {
    const file = await new Response(reply.body.pipeThrough(counter)).blob()
    onProgress(100)
    return file
  } catch {
    throw new PlatformError(0, '下载中断')
  }
}
