import { defineComponent, h, onActivated, ref, type Component } from 'vue'
import { useBack } from '@/composables/useBack'
import { useKeepStore } from '@/store/modules/keep'

/**
 * A page that fills in a part of the form behind it (the name of that form's page). After a reload there is none, nor
 * once another such form was begun, and what the user enters would be lost: the page goes back to where the form begins
 * anew. It is kept alive by its name.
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
        // Alive it would stay empty, also behind the next form.
        keep.delCache(page.name ?? '')
        back()
      }
      check()
      onActivated(check)
      return () => (isOpen.value ? h(page) : undefined)
    },
    { name: page.name },
  )
