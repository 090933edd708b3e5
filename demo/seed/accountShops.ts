import type { PlatformShop } from '@/types/channel'

/**
 * The shops in the accounts on 抖音 and 抖店, by account id. There a shop is bound by these numbers instead of on
 * a page of the platform. Each merchant of the demo has already bound one of them.
 */
export const accountShops: Record<string, PlatformShop[]> = {
  '70001': [
    { value: '700101', name: '青禾烘焙（武林店）' },
    { value: '700102', name: '青禾烘焙（万象城店）' },
    { value: '700103', name: '青禾烘焙（万象城店）' },
    { value: '700104', name: '青禾花坊（静安店）' },
  ],
  '70002': [
    '拱宸桥',
    '西溪',
    '龙湖',
    '未来科技城',
    '钱江新城',
    '奥体',
    '临平',
    '下沙',
    '转塘',
    '闲林',
    '乔司',
    '塘栖',
  ].map((place, index) => ({ value: String(700201 + index), name: `青禾烘焙（${place}店）` })),
}

/** On JD Daojia a merchant number and a shop number name a shop together. */
export const daojiaMerchant = '364747'
/** This merchant hasn't allowed Quelvor yet to see its shops. */
export const daojiaNewcomer = '364748'
export const daojiaShops: (PlatformShop & { isClosed?: boolean })[] = [
  { value: '12852990', name: '青禾花坊（静安店）' },
  { value: '12852991', name: '青禾烘焙（拱宸桥店）' },
  { value: '12852992', name: '青禾烘焙（西溪店）', isClosed: true },
  { value: '12852993', name: '青禾烘焙（丰潭路店）' },
]

/** Shops that every merchant of the demo can still bind on a platform's page. */
export const newShops = ['城东店', '大学城店', '机场店'].map((name, index) => ({
  value: String(9101 + index),
  name,
}))
