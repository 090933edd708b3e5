import { seedMessages } from '../seed/messages'
import { area } from '../service'

export default area(({ main }) => {
  main.post('/message/index/', ({ merchant }) => merchant.part(seedMessages))
})
