import CheckboxGroup from '@/components/kit/CheckboxGroup.vue'
import { useGoodsFormStore } from '@/store/modules/goodsForm'
import type { GoodsForm } from '@/types/goods'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'

type Id = number | string

const MOST = 5

/** Asks in which of the merchant's own categories to list a goods item. */
export const chooseCategories = (value: GoodsForm['category_id']) =>
  openSheet<Id[]>((sheet) => ({
    // With this id the sheet belongs to its page: it waits there with what is chosen while another page is open.
    id: 'page-popup',
    title: '选择分类',
    titleCenter: true,
    component: CheckboxGroup,
    options: {
      value,
      options: useGoodsFormStore().categoryConfigData,
      valueKey: 'value',
      titleKey: 'name',
      filterKey: 'name',
      searchPlaceholder: '请输入分类名称',
      selectTypeName: '分类',
      isAll: false,
    },
    events: {
      confirm: (ids: Id[]) => (ids.length > MOST ? $toast('最多只能选五个分类') : sheet.answer(ids)),
    },
  }))
