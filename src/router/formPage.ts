import { defineComponent, h, onActivated, ref, type Component } from 'vue'
import { useBack } from '@/composables/useBack'
import { useKeepStore } from '@/store/modules/keep'

/**
 * A page that fills in a part of the form behind it; `form` is the name of that form's page. After a reload, or once
 * another such form was opened, the form behind is gone and the user's entries would be lost: then this page goes back.
 * The result has the page's own name, by which `useKeep` keeps pages alive.
 */
export const formPage = (page: Component, form: string) =>
  defineComponent(
    () => {
      const keep = useKeepStore()
      const back = useBack()
      const isOpen = ref(true)
      function check() {
        if (!isOpen.value || keep.caches.includes(form)) return
        isOpen.value = false
        // Kept alive, this page would stay empty, also when the next form opens it.
        keep.delCache(page.name ?? '')
        back()
      }
      check()
      onActivated(check)
      return () => (isOpen.value ? h(page) : undefined)
    },
    { name: page.name },
  )
