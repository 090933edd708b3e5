import { area } from '../service'
import { onlineName } from '../shops'

export default area(({ main }) => {
  main.get('/channel/nameList/', ({ merchant }) =>
    merchant.channels.map((channel) => ({
      value: channel.id,
      name: onlineName(merchant, channel),
      tag: channel.tag,
    })),
  )
})
