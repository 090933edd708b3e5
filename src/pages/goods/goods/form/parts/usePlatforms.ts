/*
 * Keeps the chosen sales platforms of a goods item, and leads to the category and properties of
 * each. The form holds the choice twice, as the tags in `channels` and as the keys of
 * `source_cate_map`, whose entries carry the category; choosing platforms rewrites both. The
 * property pages open only for a platform with a category, after its definitions have been
 * requested if they weren't there.
 */
import { computed } from 'vue'
import { useRouter } from 'vue-router'
import { showFailure } from '@/api'
import { choosePlatformCategory } from '@/components/goods/property/choosePlatformCategory'
import { pageInput } from '@/composables/pageInput'
import { pickMany } from '@/composables/pickers'
import { useFirstEntry } from '@/composables/useFirstEntry'
import { CHANNEL_NAME_MAP, CHANNEL_XIAOCHENGXU } from '@/lib/const/channel'
import { useGoodsFormStore } from '@/store/modules/goodsForm'
import type { GoodsForm } from '@/types/goods'
import { whileHere } from '@/utils/layers'
import { $toast, underMask } from '@/utils/toast'

/** The sales platforms of a goods item. */
export function usePlatforms(form: GoodsForm) {
  const store = useGoodsFormStore()

  /** The chosen platforms that need a category and properties. */
  const asking = computed(() =>
    Object.keys(form.source_cate_map).filter((tag) => CHANNEL_NAME_MAP[tag] && tag !== CHANNEL_XIAOCHENGXU),
  )

  const needEntry = useFirstEntry()
  const load = () => Promise.all([store.initGoodsConfig(), store.getChannelList()])

  async function choose() {
    const way = { title: '暂无线上店铺', text: '去绑定', name: 'channel' }
    await needEntry(() => store.channelListData, load, way)
    // Read after the wait, because `load` may have changed the list. Tags of the form that it
    // lacks aren't passed on as chosen.
    const platforms = store.channelListData
    const tags = (await pickMany({
      title: '选择渠道',
      options: Object.values(platforms),
      value: form.channels.filter((tag) => platforms[tag]),
      valueKey: 'tag',
      titleKey: 'name',
      filterKey: 'name',
      searchPlaceholder: '请输入渠道名称',
      selectTypeName: '渠道',
    })) as string[]
    const known = form.source_cate_map
    const added = tags.filter((tag) => !known[tag]).map((tag) => [tag, { name: '', value: '' }])
    // Platforms that stay keep their category, new ones start blank, and the others lose theirs:
    // with a and b known, choosing b and c keeps b, adds an empty c and drops a.
    form.source_cate_map = {
      ...Object.fromEntries(Object.entries(known).filter(([tag]) => tags.includes(tag))),
      ...Object.fromEntries(added),
    }
    form.channels = tags
  }

  return { asking, choose }
}

/** Category of a goods item on one sales platform, and the properties that the platform asks for. */
export function usePlatform(form: GoodsForm, tag: string) {
  const store = useGoodsFormStore()
  const router = useRouter()
  const definitions = computed(() => store.goodsPropertyMap[tag])

  // The category path is stored as a list or as a text with commas: "12,34" gives "12" and "34".
  // An empty value gives one empty text, so the last id is falsy.
  const path = () => {
    const { value } = form.source_cate_map[tag]!
    return Array.isArray(value) ? value : String(value || '').split(',')
  }
  const load = () => store.getGoodsTagProperty({ tag, id: path().at(-1)! })
  // Runs at setup if a category is set. A failure is only shown here, since `open` tries again.
  if (path().at(-1) && !definitions.value) load().catch(showFailure)

  // Only a failure to set the category is shown here; a rejection while choosing goes on to the
  // caller.
  const chooseCategory = async () =>
    store.setPlatformCategory(tag, await choosePlatformCategory(tag)).catch(showFailure)

  async function open(page: 'goodsProperty' | 'goodsSaleProperty') {
    const choice = form.source_cate_map[tag]!
    if (!choice.name) return $toast('请先选择商品类目')
    // Stores the path as a list, so that its last id can be read below.
    choice.value = path()
    // The properties failed to load, or are still loading.
    if (!definitions.value) await whileHere(underMask(load))
    return router.push(pageInput(page, { channel: tag, id: choice.value.at(-1) }))
  }

  return { definitions, chooseCategory, open }
}
