import { area } from '../service'

/** How the merchant reaches the people behind the service. */
export default area(({ cs }) => {
  cs.open.post('/Api_WxLink/AppCsLink/', ({ origin }) => ({ link: `${origin}/demo/site/help/page/?id=56` }))
})
