import { tasksOf } from '../goodsTasks'
import { pageOf } from '../reply'
import { area } from '../service'

/** What is done with many goods at once, for the task centre. */
export default area(({ goods }) => {
  goods.get('/task/list/', ({ merchant, fields }) => pageOf(tasksOf(merchant), fields, 20).data)
})
