/*
 * Opens the sheet in which the user picks the values of one property, and resolves with them as a
 * list. `chooseValues` decides by property type first, then by property name and channel: checkbox
 * properties go to a grid or to the search for materials, all others to a single choice. Replies
 * and lists that name their fields `value_id` and `value` are turned into `propertyId` and
 * `propertyName` on the way, so the caller needs no case for each platform.
 */
import { $api } from '@/api'
import { entriesOf, matches } from '@/components/kit/choices'
import { pickOne } from '@/composables/pickers'
import { API_GOODS } from '@/config/settings'
import { CHANNEL_EBAI, CHANNEL_ELEME, CHANNEL_SWIFTBUY } from '@/lib/const/channel'
import { useGoodsFormStore } from '@/store/modules/goodsForm'
import { level } from '@/styles/tokens'
import type { PropertyDefinition, PropertyValue } from '@/types/goods'
import { listOf } from '@/utils/data'
import { whileHere } from '@/utils/layers'
import { escapeText } from '@/utils/markup'
import { openSheet } from '@/utils/popup'
import { underMask } from '@/utils/toast'
import MultiGrid from './MultiGrid.vue'
import { valueNames } from './properties'

export interface ValueQuestion {
  channel: string
  definition: PropertyDefinition
  /** The current values of the property. */
  values: PropertyValue[]
  /** The question is about a single SKU: there even brands and origins come in a plain list. */
  isForSku?: boolean
}

const titleFor = ({ propertyName }: PropertyDefinition) => `请选择${escapeText(propertyName)}`

/**
 * `allowed` stands in for the definition's own list when the values had to be fetched first. Only
 * the first current value is preselected, and none if `values` is empty. `valueNames` builds an
 * object, so of two values with the same id only the last name is offered.
 */
async function pickValue({ definition, values }: ValueQuestion, allowed = definition.propertyValues) {
  const { key, label } = await pickOne({
    title: titleFor(definition),
    itemData: valueNames(allowed),
    value: values[0]?.propertyId,
    zIndex: level.sheetAbove,
  })
  return { propertyId: key, propertyName: label }
}

const searchValue = (
  { definition, values }: ValueQuestion,
  search: (keyword: string) => Promise<PropertyValue[]>,
  isEager = false,
) =>
  openSheet<PropertyValue>((sheet) => ({
    title: titleFor(definition),
    titleCenter: true,
    component: () => import('./SearchPicker.vue'),
    options: {
      selected: values[0],
      search,
      isEager,
      textTip: `请在上方搜索${escapeText(definition.propertyName)}`,
    },
    events: { confirm: sheet.answer },
    zIndex: level.sheetAbove,
  }))

/** Asks for a brand or origin. Some platforms have too many for a plain list: there the user searches. */
async function chooseMaker(question: ValueQuestion) {
  const { channel, definition, isForSku } = question
  const { propertyId: attrId, propertyName, propertyValues } = definition
  const ask = (keyword: string) => useGoodsFormStore().gwPropertyList({ keyword, attrId })

  if (channel === CHANNEL_SWIFTBUY) {
    // A plain list has no keyword to send, so the property's own name serves as one, and the reply
    // replaces the definition's values.
    if (isForSku) return pickValue(question, await whileHere(underMask(() => ask(propertyName))))
    // The reply's fields are renamed here because the sheet answers with a `PropertyValue`.
    const search = async (keyword: string) =>
      (await ask(keyword)).map(({ value_id, value }) => ({ propertyId: value_id, propertyName: value }))
    return searchValue(question, search, true)
  }
  // For a SKU, or on the remaining platforms, the values that came with the definition are offered
  // as they are.
  if (channel !== CHANNEL_EBAI || isForSku) return pickValue(question)
  // `valueNames` gives '' to a value without a name, and such a row could not be recognised in the
  // list. The rest is prepared once, then each keyword filters it in memory without a request.
  const allowed = entriesOf(valueNames(propertyValues)).filter(({ label }) => label)
  return searchValue(question, async (keyword) =>
    allowed
      .filter(({ label }) => matches(label, keyword))
      .map(({ key, label }) => ({ propertyId: key, propertyName: label })),
  )
}

const searchMaterials = ({ channel, definition, values }: ValueQuestion) =>
  openSheet<PropertyValue[]>((sheet) => ({
    // With this id the sheet belongs to its page: it waits there with what is chosen while another page is open.
    id: 'page-popup',
    title: '选择主料',
    component: () => import('./ElemeMaterials.vue'),
    options: {
      selected: values,
      searchPlaceholder: '请输入主料',
      textTip: `请在上方搜索${escapeText(definition.propertyName)}`,
      async search(keyword: string) {
        const fields = { channel: useGoodsFormStore().channelOf(channel), keyword }
        return listOf(
          (await $api.call<PropertyValue[]>(`${API_GOODS}/goods/getElemeMaterials/`, fields)).data,
        )
      },
    },
    events: { confirm: sheet.answer },
    zIndex: level.drawer,
  }))

const pickValues = ({ definition, values }: ValueQuestion) =>
  openSheet<PropertyValue[]>((sheet) => {
    const allowed = listOf(definition.propertyValues)
    // Starts with the current values, so that "确认" returns them unchanged as long as no `select`
    // event has come.
    let chosen = values
    return {
      id: 'page-popup',
      title: titleFor(definition),
      component: MultiGrid,
      options: {
        options: allowed,
        option: values.map(({ propertyId }) => propertyId),
        nameKey: 'propertyName',
        valueKey: 'propertyId',
        buttons: [
          { text: '取消', cb: () => sheet.close('cancel') },
          { text: '确认', class: 'primary', cb: () => sheet.answer(chosen) },
        ],
      },
      events: {
        select(ids: unknown[]) {
          // Ids are compared as text, so 12 finds '12'. An id that is not in `allowed` becomes an
          // empty list, which `flatMap` drops: with values 1 and 2 allowed, the ids ['2', 9] leave
          // only value 2. The result follows the order of `ids`.
          chosen = ids.flatMap(
            (id) => allowed.find(({ propertyId }) => String(propertyId) === String(id)) ?? [],
          ) as PropertyValue[]
        },
      },
      showFooter: true,
      zIndex: level.sheetAbove,
    }
  })

/** Asks for the values of a property of a goods item or SKU. Some platforms need a special sheet. */
export async function chooseValues(question: ValueQuestion): Promise<PropertyValue[]> {
  const { channel, definition } = question
  const { propertyType, propertyName } = definition
  if (propertyType === 'checkbox') {
    // Both the channel and the name must fit: properties of the same name on other platforms use
    // the grid.
    const isMaterial = channel === CHANNEL_ELEME && ['主料', '辅料'].includes(propertyName)
    return isMaterial ? searchMaterials(question) : pickValues(question)
  }
  // A single choice is wrapped in a list of one, so that callers handle both kinds alike.
  return [await (['品牌', '产地'].includes(propertyName) ? chooseMaker(question) : pickValue(question))]
}
