import { yuan } from '../deliveryRecords'
import { seedWallets } from '../seed/logistics'
import { area } from '../service'
import { balanceOf } from '../wallets'

/** The merchant's wallets at the service. */
export default area(({ main }) => {
  for (const wallet of ['juhe', 'pps'] as const) {
    main.get(`/service/${wallet}/`, ({ merchant, account }) => ({
      balance: yuan(balanceOf(merchant, merchant.part(seedWallets)[wallet])),
      open_recharge: account.other_access?.wallet_juhe_recharge ? 1 : 0,
      invoice_show: 0,
    }))
  }
})
