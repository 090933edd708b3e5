/*
 * Finds an agreement's title and page by its tag. Agreeing and rejecting both get an empty answer
 * and store nothing.
 */
import { agreements } from '../agreements'
import { found } from '../reply'
import { area } from '../service'

export default area(({ main }) => {
  main.open.post('/protocol/getByTag/', ({ fields, origin }) => {
    const { title } = found(agreements[fields.tag ?? ''], '协议不存在')
    return { title, link: `${origin}/demo/site/agreement/${fields.tag}` }
  })

  main.post('/protocol/agree/', () => ({}))

  main.post('/protocol/reject/', () => ({}))
})
