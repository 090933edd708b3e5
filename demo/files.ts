import { refuse } from './reply'
import type { OpenCall } from './service'
import type { World } from './world'

/** Keeps an uploaded file and answers where it can be had. Other server roots take uploads too. */
export function keepFile(world: World, { files: [file], origin }: OpenCall<unknown>) {
  if (!file) throw refuse('请选择文件')
  const name = crypto.randomUUID()
  world.files.set(name, file)
  return { url: `${origin}/demo/upload/files/${name}` }
}

/** The service's own files are kept as paths; the phones get their addresses. */
export const withOrigin = <T>(value: T, origin: string): T =>
  JSON.parse(JSON.stringify(value).replaceAll('"/demo/', `"${origin}/demo/`))
