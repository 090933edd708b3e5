import { area } from '../service'

/** The link to Quelvor's customer service. */
export default area(({ cs }) => {
  cs.open.post('/Api_WxLink/AppCsLink/', ({ origin }) => ({ link: `${origin}/demo/site/help/page/?id=56` }))
})
