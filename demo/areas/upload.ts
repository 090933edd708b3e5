/*
 * Hands uploaded images to keepFile and serves what world.files holds by name, or 404 for unknown
 * names.
 */
import { keepFile } from '../files'
import { area } from '../service'

export default area(({ upload }, world) => {
  upload.post('/upload/image/', (call) => keepFile(world, call))

  upload.file('/files/:name', ({ context }) => {
    const file = world.files.get(context.req.param('name')!)
    return file ? new Response(file) : context.text('文件不存在', 404)
  })
})
