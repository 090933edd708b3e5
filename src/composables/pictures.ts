import { showFailure } from '@/api'
import { Config } from '@/config'
import { platform, type Photo } from '@/platform'
import { useAppStore } from '@/store/modules/app'
import { useSettingStore } from '@/store/modules/setting'
import type { Picture } from '@/types/picture'
import type { Failure } from '@/types/reply'
import { compressor } from '@/utils/image'
import { $loading, $toast } from '@/utils/toast'

export const addressOf = ({ src, url, path }: Picture) => src || url || path || ''

/**
 * Compresses photos for upload, in the same order. Photos that can't be read are left out, and `failure` is toasted.
 */
async function compress(photos: Photo[], scene: number | string, failure: string): Promise<Picture[]> {
  if (!photos.length) return []
  $loading.open()
  const results = await Promise.allSettled(photos.map(({ file }) => compressor(file, scene)))
  $loading.close()
  if (results.some(({ status }) => status === 'rejected')) $toast(failure)
  return results.flatMap((result, at) =>
    result.status === 'fulfilled' ? [{ file: result.value, path: photos[at].path }] : [],
  )
}

/**
 * Uploads the pictures that are not on the server yet. A picture that fails is toasted and keeps its `file`. `isSmall`:
 * the pictures are compressed already.
 */
export const uploadPictures = (pictures: Picture[], type: number, isSmall: boolean) =>
  Promise.all(
    pictures.map(async (picture): Promise<Picture> => {
      if (!picture.file) return picture
      try {
        const { data } = await useAppStore().upload({ file: picture.file, type, has_compressor: isSmall })
        if (!data?.url) throw { message: '上传图片异常,请刷新重试' } satisfies Failure
        return { ...data, src: data.url, source_type: 0 }
      } catch (error) {
        showFailure(error)
        return picture
      }
    }),
  )

/** Takes a photo with the camera. The list is empty if the user cancels. */
export async function takePicture(scene: number | string) {
  const photo = await platform.photos.take()
  if (!photo) return []
  const isKept = Number(useSettingStore().getSettingConfig.is_local_album) === 1
  if (isKept) await platform.photos.save(photo)
  const pictures = await compress([photo], scene, '图片错误')
  if (isKept && pictures.length) $toast('拍照已保存至相册')
  return pictures
}

/** Lets the user pick up to `room` pictures from the phone's album. */
export async function pickPictures(scene: number | string, room: number) {
  const failure = Config.device.isAndroid ? '图片上传错误，去掉原图勾选后上传图片' : '图片错误'
  return compress(await platform.photos.pick(room), scene, failure)
}
