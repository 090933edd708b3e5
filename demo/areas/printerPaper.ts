/*
 * Lists the A4 templates and draws a sample of each. A picture's address ends in the template's
 * id, from which the file route finds the title and columns again.
 */
import { orderSheet } from '../picture'
import { found } from '../reply'
import { area } from '../service'

const templates = [
  { id: 1, title: '标准配送单', columns: 3 },
  { id: 2, title: '拣货单', columns: 4 },
  { id: 3, title: '蛋糕预订单（含生日牌与蜡烛）', columns: 2 },
]

/** How orders can look on A4 paper. */
export default area(({ main, static: files }) => {
  main.post('/printer/getAFourTemplate/', ({ origin }) =>
    templates.map(({ id, title }) => ({ id, title, tpl_img: `${origin}/demo/static/paper/${id}` })),
  )
  files.file('/paper/:id', ({ context }) => {
    // Text that is no number becomes NaN, which equals no id and so finds no template.
    const wanted = Number(context.req.param('id'))
    const { title, columns } = found(
      templates.find(({ id }) => id === wanted),
      '模版不存在',
    )
    return orderSheet(title, columns)
  })
})
