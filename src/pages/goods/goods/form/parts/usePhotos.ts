import { ref } from 'vue'
import { showFailure } from '@/api'
import { API_GOODS } from '@/config/settings'
import { useAppStore } from '@/store/modules/app'
import type { GoodsForm, GoodsPhoto } from '@/types/goods'

/** Uploads pictures, then adds them to the form in the order in which the user chose them. */
export function usePhotos(form: GoodsForm) {
  const app = useAppStore()
  const uploading = ref(0)
  let former: Promise<unknown> = Promise.resolve()

  function add(file: File) {
    uploading.value++
    const upload = app.upload({ file, url: `${API_GOODS}/upload/image/` })
    former = Promise.allSettled([upload, former]).then(([result]) => {
      uploading.value--
      if (result.status === 'fulfilled') form.photos.push(result.value.data as GoodsPhoto)
      else showFailure(result.reason)
    })
  }

  const remove = (index: number) => void form.photos.splice(index, 1)

  return { uploading, add, remove }
}
