/*
 * Supplies the choices for the settings of greeting cards and the layout that applies at first. A
 * layout stores the `value` of a choice, not its text, so renumbering a choice changes what stored
 * layouts mean.
 */
import type { CardSettingsReply, GreetingCardSettings } from '@/types/printer'

/** What staff can choose in the settings of greeting cards. */
export const cardChoices: CardSettingsReply = {
  font_family: {
    'Noto Sans CJK SC': { name: '黑体' },
    'Noto Serif CJK SC': { name: '宋体' },
    KaiTi: { name: '楷体' },
  },
  card_size: [
    { value: 1, text: '90 × 140', extra_data: { width: 90, height: 140 } },
    { value: 2, text: '100 × 150', extra_data: { width: 100, height: 150 } },
    { value: 3, text: '140 × 90', extra_data: { width: 140, height: 90 } },
    { value: 0, text: '自定义' },
  ],
  style: [
    { value: 1, text: '整张' },
    { value: 2, text: '左半张' },
    { value: 3, text: '右半张' },
    { value: 4, text: '上半张' },
    { value: 5, text: '下半张' },
  ],
  font_size: [
    { value: 4, text: '小' },
    { value: 5, text: '中' },
    { value: 6, text: '大' },
    { value: 7, text: '特大' },
  ],
  line_height: [
    { value: 1, text: '1.2' },
    { value: 2, text: '1.5' },
    { value: 3, text: '2' },
  ],
  orientation: [
    { value: 1, text: '纵向进纸' },
    { value: 2, text: '横向进纸' },
  ],
  preview: [{ value: 1, text: '各打印机进纸方向不同，文字印反时请换一个方向' }],
  cloud_paper_size: [
    { value: 'photo', text: '6 寸相纸' },
    { value: 'custom', text: '自定义纸张' },
  ],
  enable_set_margin: 1,
}

/**
 * Font size 5 is 中 and line height 2 is the factor 1.5. Width and height repeat the `extra_data`
 * of card size 1, so these three have to change together. Each call of `seedCardLayouts` makes a
 * new map around this same object: replace the entry rather than change its fields, or later maps
 * show the change too.
 */
const everywhere: GreetingCardSettings = {
  width: 90,
  height: 140,
  margin_top: 10,
  margin_left: 10,
  margin_right: 10,
  margin_bottom: 10,
  style: 1,
  font_family: 'Noto Serif CJK SC',
  line_height: 2,
  font_size: 5,
  max_font_size: 48,
  min_font_size: 14,
  default_content: '祝您<br>生日快乐<br>天天开心',
  content: [],
  shop_id: 0,
  order_id: 0,
  card_size: 1,
  orientation: 1,
  cloud_paper_size: 'custom',
}

/** The layout of each shop's greeting cards. That of shop 0 is for all shops without their own. */
export const seedCardLayouts = () => new Map([['0', everywhere]])
