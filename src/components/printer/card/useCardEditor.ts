import { computed, useTemplateRef } from 'vue'
import { showFailure } from '@/api'
import { formFields } from '@/api/formFields'
import { isSameKey } from '@/components/kit/choices'
import { lostChanges } from '@/composables/lostChanges'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { usePrinterStore } from '@/store/modules/printer'
import { level } from '@/styles/tokens'
import type { GreetingCardItem, GreetingCardSettings } from '@/types/printer'
import { listOf, writeJson } from '@/utils/data'
import { readJson } from '@/utils/json'
import { openSheet, type Sheet } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'
import { printOnce } from '../printOnce'
import { fontsOf, layCard, printedTexts, withChanges } from './cardLayout'
import { registerFonts } from './registerFonts'
import { useCardDraft } from './useCardDraft'
import { useCardTexts } from './useCardTexts'

export interface CardPreviewProps {
  /** The texts of the order's card. */
  data?: GreetingCardItem[]
  /** The room for the card, in pixels of the screen. */
  clientInfo?: { width?: number }
  shopId?: number | string
  orderId?: number | string
  /** "setting": the layout alone; "print": the card of an order. */
  mode?: 'setting' | 'print'
  /** Shows the card's texts, which can be arranged; otherwise a sample text is shown. */
  draggable?: boolean
}

type Settings = Partial<GreetingCardSettings>

const contentOf = ({ content }: Settings) => listOf<GreetingCardItem>(content && readJson(content))

/** Edits the layout of the merchant's greeting cards, and prints the card of an order. */
export function useCardEditor(props: Readonly<Required<CardPreviewProps>>, close: () => void) {
  const printer = usePrinterStore()
  // The key includes the texts: if the customer has changed them, the draft with the old ones no longer counts.
  const { draft, end } = useCardDraft(JSON.stringify([props.mode, props.orderId, props.data]))
  const { form, number } = draft

  const area = useTemplateRef<HTMLElement>('area')
  const cardTexts = useCardTexts(area, draft)

  function fill(layout: Settings = {}) {
    const content = contentOf(layout)
    form.value = { ...form.value, ...layout, content }
    draft.stored = { ...form.value }
    if (props.data.length) cardTexts.renderCardContent(props.data)
    else cardTexts.showPlaced(content)
    draft.isFilled = true
  }

  const settings = useLoad(async () => {
    const reply = (await printer.getCardSettings(props.shopId)) ?? {}
    const fonts = fontsOf(reply.font_family)
    registerFonts(fonts)
    if (!draft.isFilled) fill(reply.settings)
    const shops = listOf(reply.shops).map(({ id, title }) => ({ text: title, value: id }))
    return {
      shops: [{ text: '全部门店', value: 0 }, ...shops],
      fonts,
      cardSize: listOf(reply.card_size),
      styles: listOf(reply.style),
      fontSize: listOf(reply.font_size),
      lineHeight: listOf(reply.line_height),
      orientation: listOf(reply.orientation),
      cloudPaperSize: listOf(reply.cloud_paper_size),
      preview: listOf(reply.preview),
      enableSetMargin: Number(reply.enable_set_margin) > 0,
    }
  })

  const card = computed(() => layCard(form.value, props.clientInfo.width ?? 0))
  const cardLineHeight = computed(() => {
    const { line_height = '' } = form.value
    return settings.data?.lineHeight.findLast(({ value }) => isSameKey(value, line_height))?.text
  })

  const { submit } = useSubmit()

  async function print(fields: Parameters<typeof printer.cloudPrintCard>[0]) {
    await printOnce(String(fields.order_id), '贺卡', () => underMask(() => printer.cloudPrintCard(fields)))
    $toast('成功发送云盒打印贺卡任务')
  }

  const printTest = (sheet: Sheet<void>) =>
    submit(async () => {
      const { shop_id, order_id } = form.value
      await print({ content: '', shop_id: shop_id || 0, order_id: order_id || 0 })
      sheet.answer()
    })

  async function readLayout(shop_id: Settings['shop_id']): Promise<Settings> {
    const reply = await printer.getCardSettings(shop_id || '')
    // A shop for which the service has no layout begins with the one on show.
    const layout = { ...draft.stored, ...reply?.settings, shop_id }
    return { ...layout, content: contentOf(layout) }
  }

  const lost = lostChanges<'layout'>()
  const saveSettings = (sheet: Sheet<void>) =>
    submit(async () => {
      const edited = { ...form.value }
      const { stored } = draft
      if (!(Number(edited.width) > 0 && Number(edited.height) > 0)) return $toast('请设置贺卡尺寸')
      const saved = await underMask(async () => {
        // A colleague may have changed the rest meanwhile. After a lost answer all may be the user's.
        const layout = lost.has('layout')
          ? edited
          : withChanges(await readLayout(edited.shop_id), edited, stored)
        // Saves the content that came with the settings: an order's texts don't belong in the layout.
        const fields = formFields({ ...layout, content: writeJson(layout.content) })
        await lost.save(['layout'], () => printer.saveCardSetting(fields))
        return layout
      })
      // The user may have closed the sheet meanwhile, and gone on in a new one, even with another shop.
      if (draft.stored === stored) draft.stored = edited
      if (sheet.content()) {
        form.value = draft.stored = saved
        await cardTexts.keepInside()
      }
      $toast('贺卡设置成功')
      sheet.answer()
    })

  /**
   * Shows the layout of a shop, or of all shops (0), in the sheet. What the user has changed before he chose a shop
   * stays. The shop comes into the form only with its layout: a save would otherwise replace that by the former one.
   */
  async function chooseShop(sheet: Sheet<void>, shop_id: number | string) {
    const next = await underMask(() => readLayout(shop_id))
    // The user may have closed the sheet while the layout was loading.
    const attr = sheet.content<{ show: (settings: Settings) => void }>()
    if (!attr) return
    const isForFormer = Number(form.value.shop_id) > 0
    form.value = isForFormer ? next : withChanges(next, form.value, draft.stored)
    draft.stored = next
    attr.show(form.value)
  }

  const onEdit = () =>
    openSheet<void>((sheet) => ({
      title: '设置样式',
      component: () => import('./Attr.vue'),
      options: {
        ...settings.data,
        value: form.value,
        buttons: [
          { text: '打印测试页', cb: () => void printTest(sheet) },
          { text: '保存设置', class: 'primary', cb: () => void saveSettings(sheet) },
        ],
      },
      events: {
        change: (edited: Settings) => void (form.value = edited),
        shop: (id: number | string) => void chooseShop(sheet, id).catch(showFailure),
      },
      showFooter: true,
      zIndex: level.sheet,
    }))

  const onPrintCard = () =>
    submit(async () => {
      if (!card.value) return $toast('请设置贺卡尺寸')
      const copies = Number(number.value)
      if (!(copies >= 1 && copies <= 5)) return $toast('打印数量为1至5张')
      const content = printedTexts(cardTexts.placed(), card.value.scale)
      const job = {
        ...formFields({ ...form.value, content: writeJson(content) }),
        order_id: props.orderId,
        shop_id: props.shopId,
        number: copies,
        is_move: cardTexts.is_move.value,
      }
      await print(job)
      end()
      close()
    })

  return { ...cardTexts, form, settings, card, cardLineHeight, number, onEdit, onPrintCard }
}
