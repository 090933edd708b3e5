import { area } from '../service'

export default area(({ main }) => {
  main.get('/channel/nameList/', ({ merchant }) =>
    merchant.channels.map(({ id, name, tag }) => ({ value: id, name, tag })),
  )
})
