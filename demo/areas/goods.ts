import { area } from '../service'

export default area(({ main }) => {
  main.get('/goods/syncThumb/', () => ({ minutes: 0 }))
})
