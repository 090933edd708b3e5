import { UPLOAD_FLAG_DEFAULT, UPLOAD_RULES } from '@/config/upload'
import type { Failure } from '@/types/reply'

const unreadable: Failure = { message: '图片无法读取，请换一张' }

/**
 * Compresses a picture by the rule for its `scene`, which is one of the `UPLOAD_FLAG_` numbers. Rejects if it
 * can't be read.
 */
export async function compressor(picture: Blob, scene: number | string = UPLOAD_FLAG_DEFAULT): Promise<File> {
  const rule = UPLOAD_RULES[Number(scene)] ?? UPLOAD_RULES[UPLOAD_FLAG_DEFAULT]!
  const bitmap = await createImageBitmap(picture).catch(() => Promise.reject(unreadable))
  const scale = Math.min(rule.maxWidth / bitmap.width, rule.maxHeight / bitmap.height, 1)
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(Math.round(bitmap.width * scale), 1)
  canvas.height = Math.max(Math.round(bitmap.height * scale), 1)

  const context = canvas.getContext('2d')!
  // JPEG has no transparency: transparent parts become white.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.imageSmoothingQuality = 'high'
  context.drawImage(bitmap, 0, 0, canvas.width, canvas.height)
  bitmap.close()

  const small = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', rule.quality))
  if (!small) throw unreadable
  const name = picture instanceof File ? picture.name.replace(/\.\w*$/, '') : 'picture'
  return new File([small], `${name}.jpg`, { type: small.type })
}
