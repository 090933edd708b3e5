import { computed } from 'vue'
import { usePageInput } from '@/composables/pageInput'
import { useGoodsFormStore } from '@/store/modules/goodsForm'
import type { PropertyDefinition, PropertyDefinitions, PropertyValue } from '@/types/goods'
import { listOf } from '@/utils/data'
import { chooseValues } from './chooseValues'
import { canFill } from './properties'

/** The properties that a sales platform asks for: of the goods item, or of each SKU. */
export function usePlatformProperties(kind: keyof PropertyDefinitions) {
  const store = useGoodsFormStore()
  const { channel = '', id = '' } = usePageInput<{ channel: string; id: number | string }>().value
  // `id` is the category on the platform. It decides which properties there are, so the form saves it with them.
  store.form.tag_id = { ...store.form.tag_id, [channel]: String(id) }

  const definitions = computed(() => listOf(store.goodsPropertyMap[channel]?.[kind]).filter(canFill))
  const choose = (definition: PropertyDefinition, values: PropertyValue[]) =>
    chooseValues({ channel, definition, values, isForSku: kind === 'sale_attrs' })

  return { form: store.form, channel, definitions, choose }
}
