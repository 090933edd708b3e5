/** The two filters of the account list: their texts, and the names of their steps in the statistics. */
export const filterLists = {
  logistic_tag: {
    allText: '全部配送',
    placeholder: '输入配送方名称进行搜索',
    searched: 'LogisticSearch',
    chosen: 'LogisticChoose',
  },
  shop_id: {
    allText: '全部门店',
    placeholder: '输入门店名称进行搜索',
    searched: 'LogisticShopSearch',
    chosen: 'LogisticShopChoose',
  },
}
