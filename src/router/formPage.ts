import { defineComponent, h, type Component } from 'vue'
import { useBack } from '@/composables/useBack'
import { useKeepStore } from '@/store/modules/keep'

/**
 * A page that fills in a part of the form behind it (the name of that form's page). After a reload there is none, and
 * what the user enters would be lost: the page goes back to where the form begins anew. It is kept alive by its name.
 */
export const formPage = (page: Component, form: string) =>
  defineComponent(
    () => {
      const isOpen = useKeepStore().caches.includes(form)
      if (!isOpen) useBack()()
      return () => (isOpen ? h(page) : undefined)
    },
    { name: page.name },
  )
