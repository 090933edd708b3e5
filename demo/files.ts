import { writeJson } from '@/utils/data'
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
  JSON.parse(writeJson(value).replaceAll('"/demo/', `"${origin}/demo/`))

/** Says no to pictures that aren't on the service: a path of the phone's own shows nothing to anybody else. */
export function needStored({ files }: World, origin: string, addresses: string[]) {
  const isStored = (address: string) =>
    address.startsWith(`${origin}/demo/static/`) || files.has(address.split('/').at(-1)!)
  if (!addresses.every(isStored)) throw refuse('图片未上传成功，请重新上传')
}
