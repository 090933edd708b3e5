/*
 * Keeps a merchant's list of saved remarks and one usual remark, both in the record behind
 * `seedRemarks`.
 */
import { area } from '../service'

const seedRemarks = () => ({
  saved: [
    '易碎品，请轻拿轻放',
    '蛋糕请平放',
    '请联系门店取货',
    '到店报尾号',
    '蛋糕易碎，全程平放不要倾斜，到楼下后先联系顾客，联系不上请打门店电话，不要放在快递柜',
  ],
  usual: '',
})

/** What the merchant tells couriers. */
export default area(({ main }) => {
  main.post('/delivery/remark/', ({ merchant }) => merchant.part(seedRemarks).saved)

  main.post('/delivery/saveRemark/', ({ fields, merchant }) => {
    // Replaces the whole list. The test is needed because splitting an empty string gives one
    // empty remark, not none.
    merchant.part(seedRemarks).saved = fields.remarks ? fields.remarks.split(',') : []
    return {}
  })

  main.get('/delivery/defRemark/', ({ merchant }) => merchant.part(seedRemarks).usual)

  main.post('/delivery/saveDefRemark/', ({ fields, merchant }) => {
    merchant.part(seedRemarks).usual = fields.remark ?? ''
    return {}
  })
})
