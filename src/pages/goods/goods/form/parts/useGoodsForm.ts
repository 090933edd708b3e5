import { computed, ref } from 'vue'
import { useRouter } from 'vue-router'
import { $api, isUnanswered, showFailure } from '@/api'
import { choosePlatformCategory } from '@/components/goods/property/choosePlatformCategory'
import CheckboxGroup from '@/components/kit/CheckboxGroup.vue'
import { isOn, pageInput } from '@/composables/pageInput'
import { pickMany } from '@/composables/pickers'
import { useLoad } from '@/composables/useLoad'
import { API_GOODS } from '@/config/settings'
import { CHANNEL_XIAOCHENGXU } from '@/lib/const/channel'
import { useGoodsStore } from '@/store/modules/goods'
import { useGoodsFormStore } from '@/store/modules/goodsForm'
import type { CategoryChoice, GoodsDetail } from '@/types/goods'
import type { Failure } from '@/types/reply'
import { openSheet } from '@/utils/popup'
import { wait } from '@/utils/timing'
import { $toast } from '@/utils/toast'
import { titleLimits, type TitleLimits } from './goodsChecks'
import { fillForm } from './goodsRecord'
import { usePhotos } from './usePhotos'

type Id = number | string

export interface GoodsFormInput {
  /** The goods to change; none: a new one. */
  id: Id
  /** The goods is the start of a new one. */
  iscopy: unknown
  /** `id` names an entry of the library of standard goods, from which the service makes a goods first. */
  isShop: unknown
}

const MAX_CATEGORIES = 5

const pathOf = ({ value }: CategoryChoice) => (Array.isArray(value) ? value : String(value || '').split(','))
const leafOf = (choice: CategoryChoice) => pathOf(choice).at(-1)!

/** The goods of the form, which it shares with its pages, and what is chosen for it. */
export function useGoodsForm({ id = '', iscopy, isShop }: Partial<GoodsFormInput>) {
  const router = useRouter()
  const store = useGoodsFormStore()
  const power = useGoodsStore()
  // Nothing of the last goods may reach this one. What is answered late goes into the record of its own opening.
  store.resetForm()
  const { form } = store

  /** The goods that is stored already. */
  const goodsId = ref(isOn(isShop) ? '' : id)
  let isCreated = false

  /** The service makes a goods of a standard one: only once, also when nobody knows what has become of it. */
  async function createGoods() {
    const unknown: Failure = { message: '商品可能已创建，请到商品列表中查看' }
    if (isCreated) throw unknown
    isCreated = true
    try {
      const { data } = await $api.call<{ goodsId?: Id }>(`${API_GOODS}/standard/created/`, {
        standard_id: id,
      })
      if (!data?.goodsId) throw unknown
      goodsId.value = data.goodsId
    } catch (error) {
      isCreated = isUnanswered(error)
      throw error
    }
  }

  async function loadDefinitions(tag: string) {
    const leaf = leafOf(form.source_cate_map[tag]!)
    if (!leaf || store.form !== form) return
    await store.getGoodsTagProperty({ tag, id: leaf }).catch(showFailure)
  }

  async function loadAllDefinitions() {
    for (const tag of Object.keys(form.source_cate_map)) {
      // The form is drawn meanwhile.
      await wait(20)
      if (tag !== CHANNEL_XIAOCHENGXU) void loadDefinitions(tag)
    }
  }

  async function loadGoods(): Promise<Pick<GoodsDetail, 'price_status'>> {
    if (!goodsId.value) return {}
    const record = await store.initGoodsDetail(goodsId.value)
    Object.assign(form, fillForm(record), isOn(iscopy) && { id: '', photos: [], name: '' })
    void loadAllDefinitions()
    // The page is drawn in a task of its own.
    await wait(0)
    return { price_status: record.price_status }
  }

  const loaded = useLoad(async () => {
    await store.initGoodsConfig()
    if (isOn(isShop) && !goodsId.value) await createGoods()
    const lists = [store.getGoodsUnit(), store.getChannelList(), store.getCategoryConfig()]
    // Without an answer the head office's restrictions hold.
    if (!power.quotePower) lists.push(power.getQuotePower().catch(showFailure))
    const [goods] = await Promise.all([loadGoods(), ...lists])
    return goods
  })

  /** Without a platform the limits stay as they were. */
  const limits = computed<TitleLimits>((former) =>
    former && !form.channels.length ? former : titleLimits(form.channels),
  )

  async function choosePlatforms() {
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
    const kept = Object.entries(form.source_cate_map).filter(([tag]) => tags.includes(tag))
    const added = tags
      .filter((tag) => !form.source_cate_map[tag])
      .map((tag) => [tag, { name: '', value: '' }] as const)
    form.source_cate_map = Object.fromEntries([...kept, ...added])
    form.channels = tags
  }

  async function chooseCategories() {
    const ids = await openSheet<Id[]>((sheet) => ({
      title: '选择分类',
      titleCenter: true,
      component: CheckboxGroup,
      options: {
        value: form.category_id,
        options: store.categoryConfigData,
        valueKey: 'value',
        titleKey: 'name',
        filterKey: 'name',
        searchPlaceholder: '请输入分类名称',
        selectTypeName: '分类',
        isAll: false,
      },
      events: {
        confirm: (chosen: Id[]) =>
          chosen.length > MAX_CATEGORIES ? $toast('最多只能选五个分类') : sheet.answer(chosen),
      },
    }))
    form.category_id = ids.join()
  }

  const choosePlatformType = async (tag: string) =>
    store.setPlatformCategory(tag, await choosePlatformCategory(tag)).catch(showFailure)

  function openProperties(page: 'goodsProperty' | 'goodsSaleProperty', tag: string) {
    const choice = form.source_cate_map[tag]!
    if (!choice.name) return $toast('请先选择商品类目')
    choice.value = pathOf(choice)
    return router.push(pageInput(page, { channel: tag, id: leafOf(choice) }))
  }

  return {
    form,
    goodsId,
    loaded,
    limits,
    photos: usePhotos(form),
    choosePlatforms,
    chooseCategories,
    choosePlatformType,
    openProperties,
  }
}

export type EditedGoods = ReturnType<typeof useGoodsForm>
