import { providerList } from '../providers'
import { needAccess } from '../rights'
import { area } from '../service'

/** Opens the providers of the merchant's shops. */
const PROVIDERS = 52

export default area(({ main }) => {
  main.get('/logistic/list/', ({ fields, merchant, account }) => {
    needAccess(account, PROVIDERS)
    return providerList(merchant, Number(fields.id))
  })
})
