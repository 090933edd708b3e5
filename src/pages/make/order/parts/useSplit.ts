import { computed, reactive, ref } from 'vue'
import { cleanNumber } from '@/components/kit/stepper'
import { $toast } from '@/utils/toast'

interface Shop {
  id: number
}

const EVENLY = 1
const TO_EACH = 2
const BY_HAND = 3
export const splitModes = [
  { name: '平均分配', value: EVENLY },
  { name: '固定配额', value: TO_EACH },
  { name: '手动分配', value: BY_HAND },
]

/** The last shop also gets the remainder. If there are fewer pieces than shops, the first shop gets all. */
function splitEvenly(total: number, shops: number) {
  const share = Math.floor(total / shops)
  const odd = share ? shops - 1 : 0
  return Array.from({ length: shops }, (_, at) => share + (at === odd ? total - share * shops : 0))
}

/** Distributes a number of pieces among the ticked shops. */
export function useSplit(shops: () => Shop[], total: () => number) {
  const mode = ref<number | string>(EVENLY)
  const ticked = reactive(new Set<number>())
  const counts = reactive(new Map<number, number>())

  const chosen = computed(() => shops().filter(({ id }) => ticked.has(id)))
  const isAll = computed(() => chosen.value.length > 0 && chosen.value.length === shops().length)
  const isByHand = computed(() => mode.value === BY_HAND)
  const shares = computed(() => {
    const even = splitEvenly(total(), chosen.value.length)
    return new Map(chosen.value.map(({ id }, at) => [id, mode.value === EVENLY ? even[at] : total()]))
  })

  function refuse(shopCount: number) {
    const isRefused = shopCount > total()
    if (isRefused) $toast('商品数量应大于门店数量')
    return isRefused
  }

  function tick({ id }: Shop) {
    if (!ticked.delete(id)) ticked.add(id)
    if (refuse(chosen.value.length)) ticked.delete(id)
  }

  function tickAll(isTicked: boolean) {
    ticked.clear()
    if (isTicked && !refuse(shops().length)) for (const { id } of shops()) ticked.add(id)
  }

  /** Takes the number typed for a shop, reduced to the pieces that are left. Returns the text to show. */
  function count({ id }: Shop, text: string) {
    const typed = cleanNumber(text, true)
    const digits = typed.replace('.', '')
    if (!digits) {
      counts.delete(id)
      return typed
    }
    const others = chosen.value.filter((shop) => shop.id !== id)
    const left = Math.max(0, total() - others.reduce((sum, shop) => sum + (counts.get(shop.id) ?? 0), 0))
    if (Number(digits) > left) $toast('输入的值不能大于商品数量')
    const number = Math.min(Number(digits), left)
    counts.set(id, number)
    return typed.replace(digits, String(number))
  }

  return { mode, ticked, counts, isAll, isByHand, shares, tick, tickAll, count }
}
