/*
 * Mounts the goods browser on a small fixed source, unfolds the sub-categories, and then hides and
 * restores their column through the `alone` prop. The unfolded chips and the layer they registered
 * must disappear together and not come back by themselves.
 */
import { createApp, h, nextTick, ref, type Component } from 'vue'
import { expect, test, vi } from 'vitest'
import { hasLayers } from '@/utils/layers'
import GoodsBrowser from './GoodsBrowser.vue'
import { useGoodsBrowser } from './useGoodsBrowser'

test('unfolded sub-categories go with their column', async () => {
  const alone = ref(false)
  const root = document.createElement('div')
  createApp({
    setup() {
      const child = [1, 2, 3, 4].map((id) => ({ id, name: `子分类${id}` }))
      const source = useGoodsBrowser({
        getCategories: async () => [{ parent: { id: 9, name: '粉类' }, child }],
        getPage: async () => ({ rows: [], isLast: true }),
      })
      // The parent is chosen before loading starts, and its id matches the single category that
      // the source returns.
      source.parentId.value = 9
      void source.reload()
      return () =>
        h(
          GoodsBrowser as unknown as Component,
          { source, emptyText: '', alone: alone.value },
          { default: () => undefined },
        )
    },
  }).mount(root)
  const unfold = () => root.querySelector<HTMLElement>('[aria-label=全部子分类]')
  await vi.waitFor(() => expect(unfold()).toBeTruthy())
  unfold()!.click()
  await nextTick()
  // Confirms that the chips and their layer exist first, so that their absence below means
  // something.
  expect([!!root.querySelector('.chips'), hasLayers()]).toEqual([true, true])
  // The loop assigns straight to the ref, so each pass changes the prop and renders again. On the
  // second pass the unfold button is back, but the chips stay folded and no layer is left.
  for (alone.value of [true, false]) {
    await nextTick()
    expect([!!root.querySelector('.chips'), hasLayers(), !!unfold()]).toEqual([false, false, !alone.value])
  }
})
