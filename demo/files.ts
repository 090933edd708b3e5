import { writeJson } from '@/utils/data'
import { refuse } from './reply'
import type { OpenCall } from './service'
import type { World } from './world'

/** Stores an uploaded file and returns its address. Several server roots take uploads. */
export function keepFile(world: World, { files: [file], origin }: OpenCall<unknown>) {
  if (!file) throw refuse('请选择文件')
  const name = crypto.randomUUID()
  world.files.set(name, file)
  return { url: `${origin}/demo/upload/files/${name}` }
}

/** The service stores the addresses of its own files as paths. In replies the server's address goes before them. */
export const withOrigin = <T>(value: T, origin: string): T =>
  JSON.parse(writeJson(value).replaceAll('"/demo/', `"${origin}/demo/`))

/** Refuses pictures that aren't stored on the service: a path on the sender's phone opens on no other device. */
export function needStored({ files }: World, origin: string, addresses: string[]) {
  const isStored = (address: string) =>
    address.startsWith(`${origin}/demo/static/`) || files.has(address.split('/').at(-1)!)
  if (!addresses.every(isStored)) throw refuse('图片未上传成功，请重新上传')
}
