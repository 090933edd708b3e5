import { UPLOAD_FLAG_GOODS } from '@/config/upload'
import { level } from '@/styles/tokens'
import type { Failure } from '@/types/reply'
import { whileHere } from '@/utils/layers'
import { openSheet } from '@/utils/popup'

/** Options of `Upload` for one picture that shows an address. */
export const onePicture = { uploadType: UPLOAD_FLAG_GOODS, isShowphoto: false, multiple: false, maxCount: 1 }

const unreadable: Failure = { message: '图片转换失败' }

/** Rejects if there is no readable picture at this path. */
export const checkPicture = (path: string) =>
  Object.assign(new Image(), { src: path })
    .decode()
    .catch(() => Promise.reject(unreadable))

/** Lets the user frame a part of a picture, and answers with the text in it. */
export async function chooseRange(path: string) {
  await whileHere(checkPicture(path))
  return openSheet<string>((sheet) => ({
    component: () => import('./PictureRange.vue'),
    options: { file: path },
    events: { getImgIdentify: sheet.answer, close: () => sheet.close() },
    position: 'right',
    showHeader: false,
    zIndex: level.drawerAbove,
    background: '#000',
  }))
}
