import type { Merchant } from '../world'

/** What staff write to couriers: remarks to choose from, and the one that goes with every dispatch. */
export const seedRemarks = ({ shops }: Merchant) => ({
  saved: !shops.length
    ? []
    : [
        '易碎品，请轻拿轻放',
        '蛋糕请平放',
        '请联系门店取货',
        '到店报尾号',
        '蛋糕易碎，全程平放不要倾斜，到楼下后先联系顾客，联系不上请打门店电话，不要放在快递柜',
      ],
  usual: '',
})
