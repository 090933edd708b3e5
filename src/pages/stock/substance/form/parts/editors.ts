import type { Component } from 'vue'
import { level } from '@/styles/tokens'
import type { FlatCategory, StockItem, Warehouse } from '@/types/stock'
import { openSheet } from '@/utils/popup'

type Id = FlatCategory['value']

/** Asks for a category. A tap only marks it; "确定" confirms the choice. */
export const chooseCategory = (categories: FlatCategory[], category_id: Id) =>
  openSheet<Id>((sheet) => {
    let chosen = category_id
    return {
      title: '物品类别',
      component: () => import('./ItemCategory.vue'),
      options: {
        categories,
        value: category_id,
        buttons: [
          { text: '取消', cb: () => sheet.close('cancel') },
          { text: '确定', class: 'primary', cb: () => sheet.answer(chosen) },
        ],
      },
      events: { change: (id: Id) => void (chosen = id) },
      showFooter: true,
      zIndex: level.drawer,
    }
  })

/** Opens an editor that fills the screen. It stays open, with what is typed, while another page is open. */
const openEditor = <Fields>(
  component: () => Promise<{ default: Component }>,
  options: Record<string, unknown>,
) =>
  openSheet<Fields>((sheet) => ({
    id: 'page-popup',
    position: 'right',
    showHeader: false,
    component,
    options,
    events: { select: sheet.answer, close: () => sheet.close() },
    zIndex: level.drawer,
  }))

export type Units = Pick<StockItem, 'buy_unit' | 'buy_number' | 'stock_unit'>
export const editUnits = ({ buy_unit, buy_number, stock_unit }: StockItem) =>
  openEditor<Units>(() => import('./ItemUnit.vue'), { units: { buy_unit, buy_number, stock_unit } })

export type Bounds = Pick<StockItem, 'stock_max' | 'stock_min'>
export const editBounds = ({ stock_max, stock_min }: StockItem) =>
  openEditor<Bounds>(() => import('./StocksForewarn.vue'), { bounds: { stock_max, stock_min } })

/** Asks for an item's warehouses. Resolves with their ids, separated by commas. */
export const editWarehouses = (warehouses: Warehouse[], { name, warehouses: chosen }: StockItem) =>
  openEditor<string>(() => import('./SynchronizeWarehouse.vue'), { warehouses, name, value: chosen })
