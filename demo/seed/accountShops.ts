import type { PlatformShop } from '@/types/channel'

// Every merchant finds the same numbers, with shops that have his own name.

/**
 * The shops in the accounts on 抖音 and 抖店, by account id. There a shop is bound by these numbers instead of on
 * a page of the platform.
 */
export const accountShops = (merchant: string): Record<string, PlatformShop[]> => ({
  '70001': [
    { value: '700101', name: `${merchant}（武林店）` },
    { value: '700102', name: `${merchant}（万象城店）` },
    { value: '700103', name: `${merchant}（万象城店）` },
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
  ].map((place, index) => ({ value: String(700201 + index), name: `${merchant}（${place}店）` })),
})

/** On JD Daojia a merchant number and a shop number name a shop together. */
export const daojiaMerchant = '364747'
/** This merchant hasn't allowed Quelvor yet to see its shops. */
export const daojiaNewcomer = '364748'
export const daojiaShops = (merchant: string): (PlatformShop & { isClosed?: boolean })[] => [
  { value: '12852990', name: '青禾花坊（静安店）' },
  { value: '12852991', name: `${merchant}（拱宸桥店）` },
  { value: '12852992', name: `${merchant}（西溪店）`, isClosed: true },
  { value: '12852993', name: `${merchant}（丰潭路店）` },
]

/** These numbers name one shop for all merchants: 青禾花坊 has bound it, and others can take it over. */
export const sharedShops = ['700104', `${daojiaMerchant}_12852990`]

/** Shops that every merchant of the demo can still bind on a platform's page. */
export const newShops = (merchant: string): PlatformShop[] =>
  ['城东店', '大学城店', '机场店'].map((place, index) => ({
    value: String(9101 + index),
    name: `${merchant}（${place}）`,
  }))
