import { watermark } from '../picture'
import { found } from '../reply'
import { area } from '../service'

export default area(({ main }, world) => {
  main.get('/account/detail/', ({ fields, account, merchant }) => {
    if (!Number(fields.id)) return account
    return found(
      merchant.accounts.find(({ id }) => String(id) === fields.id),
      '账号不存在',
    )
  })

  main.post('/account/customer/', () => ({ name: '沃岚客服', phone: import.meta.env.VITE_SERVICE_PHONE }))

  main.file('/account/watermark/', ({ fields }) => {
    const account = world.sessions.get(fields.token ?? '')?.account
    return watermark(account ? `${account.real_name} ${account.mobile?.slice(-4)}` : '')
  })
})
