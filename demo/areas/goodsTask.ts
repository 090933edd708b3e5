import { tasksOf } from '../goodsTasks'
import { pageOf } from '../reply'
import { area } from '../service'

/** The task centre's list: work on many goods at once. */
export default area(({ goods }) => {
  goods.get('/task/list/', ({ merchant, fields }) => pageOf(tasksOf(merchant), fields, 20).data)
})
