import { UPLOAD_FLAG_GOODS } from '@/config/upload'
import { level } from '@/styles/tokens'
import type { Failure } from '@/types/reply'
import { openSheet } from '@/utils/popup'

/** How `Upload` asks for a picture that shows an address. */
export const onePicture = { uploadType: UPLOAD_FLAG_GOODS, isShowphoto: false, multiple: false, maxCount: 1 }

const unreadable: Failure = { message: '图片转换失败' }

/** Rejects when nothing can be shown from this address. */
export const checkPicture = (path: string) =>
  Object.assign(new Image(), { src: path })
    .decode()
    .catch(() => Promise.reject(unreadable))

/** The text in that part of a picture which the user frames. */
export async function chooseRange(path: string) {
  await checkPicture(path)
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
