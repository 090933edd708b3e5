import type { useGoodsStore } from '@/store/modules/goods'

interface Tool {
  title: string
  icon: string
  /** The page to open. Only the tool of the current page has none. */
  route?: string
  isShown?: (store: ReturnType<typeof useGoodsStore>) => boolean
}

const isSuper: Tool['isShown'] = (store) => store.isSuper
const isPriced: Tool['isShown'] = (store) => store.isPriced
const isGrouped: Tool['isShown'] = (store) => store.isGrouped

const tools: Tool[] = [
  { title: '商品管理', icon: 'product' },
  { title: '线上商品', icon: 'pc-computer', route: 'goodsOnlineGoods' },
  { title: '批量操作', icon: 'batch', route: 'goodsBatch' },
  { title: '门店管理', icon: 'mendian', route: 'storeGoods', isShown: isSuper },
  { title: '管理分类', icon: 'goods-kinds', route: 'goodsCategory' },
  { title: '提价策略', icon: 'tijia', route: 'goodsStrategy', isShown: isSuper },
  { title: '审核设置', icon: 'shenhe', route: 'goodsAuditing', isShown: isSuper },
  { title: '商户对账', icon: 'duizhang', route: 'Finance', isShown: isPriced },
  { title: '商品锁定', icon: 'suoding', route: 'goodsFixed', isShown: isSuper },
  { title: '任务中心', icon: 'test-center', route: 'goodsTask' },
  { title: '门店分组', icon: 'fenzu', route: 'goodsGrouping', isShown: isGrouped },
]

/** The tools that the account may use. All are shown until its role in the chain has loaded. */
export const toolsFor = (store: ReturnType<typeof useGoodsStore>) =>
  tools.filter(({ isShown }) => !store.quotePower || !isShown || isShown(store))
