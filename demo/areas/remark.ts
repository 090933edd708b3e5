import { area } from '../service'

const seedRemarks = () => ({
  saved: ['易碎品，请轻拿轻放', '蛋糕请平放', '请联系门店取货', '到店报尾号'],
  usual: '',
})

/** What the merchant tells couriers. */
export default area(({ main }) => {
  main.post('/delivery/remark/', ({ merchant }) => merchant.part(seedRemarks).saved)

  main.post('/delivery/saveRemark/', ({ fields, merchant }) => {
    merchant.part(seedRemarks).saved = fields.remarks ? fields.remarks.split(',') : []
    return {}
  })

  main.get('/delivery/defRemark/', ({ merchant }) => merchant.part(seedRemarks).usual)

  main.post('/delivery/saveDefRemark/', ({ fields, merchant }) => {
    merchant.part(seedRemarks).usual = fields.remark ?? ''
    return {}
  })
})
