import { nextTick, ref, type Ref } from 'vue'
import { askText } from '@/composables/pickers'
import type { GreetingCardItem } from '@/types/printer'
import { onThisPage } from '@/utils/layers'
import { addedSize, getTextAlign, type PlacedText } from './cardLayout'
import type { CardDraft } from './useCardDraft'

/** For this many milliseconds after a text was selected, no other can be: a trembling finger can touch two. */
const PAUSE = 300
const STEP = 2

let made = 0
/** A card can say only digits, such as "520". The service then sends a number, but the editor needs a text. */
const place = (item: GreetingCardItem, y = 0): PlacedText => ({
  key: ++made,
  item: { ...item, text: String(item.text ?? '') },
  y,
})

/** The texts on an order's card, which staff arrange before printing. `area` is the element around them. */
export function useCardTexts(
  area: Readonly<Ref<HTMLElement | null>>,
  { form: settings, texts, isStacked, is_move, typing }: CardDraft,
) {
  const active = ref<PlacedText>()

  function renderCardContent(items: GreetingCardItem[]) {
    texts.value = items.map((item, index) =>
      place({ ...item, text_align: getTextAlign(item, index, items.length), draggable: true }),
    )
    active.value = undefined
    isStacked.value = true
  }

  /** Shows the texts of the stored layout, which already have their places. */
  function showPlaced(items: GreetingCardItem[]) {
    texts.value = items.map((item) => place(item, item.offset?.y))
  }

  const elementOf = (text: PlacedText) => area.value!.children[texts.value.indexOf(text)] as HTMLElement

  const placed = () =>
    texts.value.map((text) => ({ ...text, y: isStacked.value ? elementOf(text).offsetTop : text.y }))

  /** Stores the place where each text stands now, so that one can move without the others. */
  function settle() {
    placed().forEach(({ y }, index) => (texts.value[index]!.y = y))
    isStacked.value = false
  }

  let activatedAt = -PAUSE
  function onActivated(text: PlacedText) {
    if (performance.now() - activatedAt < PAUSE) return
    activatedAt = performance.now()
    active.value = text
  }

  function moveTo(text: PlacedText, y: number) {
    const room = area.value!.clientHeight - elementOf(text).offsetHeight
    text.y = Math.max(0, Math.min(y, room))
  }

  function onDrag(text: PlacedText, y: number) {
    settle()
    moveTo(text, y)
    is_move.value = true
  }

  /** To be called when the card may have become smaller: what lies beyond its edge is neither seen nor printed. */
  async function keepInside() {
    await nextTick()
    if (area.value) for (const text of texts.value) moveTo(text, text.y)
  }

  const canAdd = ({ item }: PlacedText) => !(Number(item.font_size) >= Number(settings.value.max_font_size))
  const canReduce = ({ item }: PlacedText) =>
    !(Number(item.font_size) <= Number(settings.value.min_font_size))

  function resize({ item }: PlacedText, by: number) {
    item.font_size = Number(item.font_size) + by
  }

  function del(text: PlacedText) {
    settle()
    texts.value.splice(texts.value.indexOf(text), 1)
    active.value = undefined
  }

  async function askCardText(title: string, { key = 0, item }: Partial<PlacedText> = {}) {
    const value = typing.get(key) ?? item?.text.replace(/<br\s*\/?>/gi, '\n')
    const hint = '请输入文字'
    const isHere = onThisPage()
    const onInput = (now: string) => void typing.set(key, now)
    try {
      const typed = await askText({ title, value, placeholder: hint, required: hint, onInput })
      return typed.replaceAll('\n', '<br>')
    } finally {
      if (isHere()) typing.delete(key)
    }
  }

  async function onEditItemContent(text: PlacedText) {
    text.item.text = await askCardText('编辑文字', text)
  }

  async function addText() {
    const text = await askCardText('添加文字')
    const added = { text, font_size: addedSize(settings.value), text_align: 'center' }
    const items = texts.value.map(({ item }) => item)
    renderCardContent(items.length === 1 ? [added, ...items] : [...items, added])
  }

  return {
    texts,
    active,
    isStacked,
    is_move,
    renderCardContent,
    showPlaced,
    placed,
    onActivated,
    onDrag,
    keepInside,
    canAdd,
    canReduce,
    add: (text: PlacedText) => canAdd(text) && resize(text, STEP),
    reduce: (text: PlacedText) => canReduce(text) && resize(text, -STEP),
    del,
    onEditItemContent,
    addText,
  }
}
