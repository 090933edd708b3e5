import type { Balance } from '@/types/my'
import { yuan } from '../deliveryRecords'
import { found } from '../reply'
import { seedWallets } from '../seed/logistics'
import { area } from '../service'
import { balanceOf } from '../wallets'

/** Tells nobody what an account with it holds. */
const SILENT = 'bingex'

/** The merchant's own accounts with providers. */
export default area(({ main }) => {
  main.post('/logisticService/getBalance/', ({ merchant, fields }): Balance => {
    const { providers } = merchant.part(seedWallets)
    const account = found(
      providers.find(({ id, shop_id }) => `${id} ${shop_id}` === `${fields.logistic_id} ${fields.shop_id}`),
      '配送账号不存在',
    )
    if (account.tag === SILENT) return { balance: 0, tips: '请到闪送查看' }
    return { balance: yuan(balanceOf(merchant, account.wallet)), tips: '' }
  })
})
