import { area } from '../service'

export default area(({ main }) => {
  main.post('/message/index/', () => [])
})
