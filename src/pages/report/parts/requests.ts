/*
 * Asks the service for report figures by GET and hands its callers plain shapes. `get` copies the
 * query into the fields and unwraps `data`. The exported functions differ in path and in how they
 * treat an empty reply, for example with an empty object for the summary and empty totals for
 * deliveries. Nothing is caught here, so a rejected call reaches the caller.
 */
import { $api } from '@/api'
import { readSeries } from '@/components/kit/series'
import type * as Report from '@/types/report'
import { listOf } from '@/utils/data'

/** The period and the shops of the requested figures. */
export interface ReportQuery {
  type: 'runtime' | 'history'
  /** Shop ids with commas between them; empty for all. */
  shop_id: string
  city: string
  /**
   * The `type` of the chosen period in `useReport`: a string such as '0' or '30', or the number
   * 9999.
   */
  filter_time: string | number
  start_time: string
  end_time: string
}

async function get<T>(path: string, query: ReportQuery & { history_type?: string }) {
  return (await $api.call<T>(path, { ...query }, 'get')).data
}

export const getSummary = async (query: ReportQuery) =>
  (await get<Partial<Record<Report.SummaryKey, Report.SummaryFigure>>>('/analyze/summary/', query)) ?? {}

/** Figures for each day. Money is in yuan. */
export const getHistory = async (query: ReportQuery, history_type: string) =>
  readSeries(await get('/analyze/history/', { ...query, history_type }))

export async function getDeliverys(query: ReportQuery) {
  const reply = await get<{ total?: Partial<Report.DeliveryCost>; data?: Report.DeliveryStat[] }>(
    '/analyze/deliveryAndTotal/',
    query,
  )
  return { total: reply?.total ?? {}, data: listOf(reply?.data) }
}

/**
 * Takes the path first and the query later, so that each list below needs just its path and row
 * type.
 */
const rowsOf =
  <Row>(path: string) =>
  async (query: ReportQuery) =>
    listOf(await get<Row[]>(path, query))

export const getShopData = rowsOf<Report.ShopStat>('/analyze/shop/')
export const getChannels = rowsOf<Report.ChannelStat>('/analyze/channel/')
export const getTimeranges = rowsOf<Report.RangeStat>('/analyze/timerange/')
export const getDistances = rowsOf<Report.RangeStat>('/analyze/distance/')
export const getGoodsPrice = rowsOf<Report.RangeStat>('/analyze/price/')
export const getGoodsCount = rowsOf<Report.GoodsCount>('/report/goods/')
