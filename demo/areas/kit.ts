import { pageOf } from '../reply'
import { area } from '../service'

const goods = ['海盐可颂', '桂花乌龙慕斯', '抹茶红豆卷', '全麦核桃欧包', '草莓奶油蛋糕 6 寸']
const rows = Array.from({ length: 45 }, (_, index) => ({
  id: index + 1,
  title: `${goods[index % goods.length]} ${index + 1}`,
  stock: (index * 7) % 40,
}))

/** Example rows for the lists on the page of widgets, `/kit.html`. */
export default area(({ main }) => {
  main.open.any('/kit/rows/', ({ fields }) =>
    pageOf(
      rows.filter(({ title }) => title.includes(fields.keyword ?? '')),
      fields,
    ),
  )
})
