import { ref } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import type { Fields, Query } from '@/api/HttpRequest'
import { goodsRoot, orderRoot } from '@/api/orderRoot'
import { brandTip } from '@/lib/const/printer'
import type {
  CardSettingsReply,
  CloudBox,
  LabelPrinter,
  PrintGoods,
  PrintPlan,
  PrintTarget,
  PrinterConfig,
  PrinterStatus,
  PrinterTab,
  TicketPrinter,
} from '@/types/printer'
import type { TemplateModule } from '@/types/ticket'
import { listOf, withLists, writeJson } from '@/utils/data'
import { $toast } from '@/utils/toast'
import { createCheckList } from '../checkList'
import { onMerchantEnd } from '../merchant'

type Id = number | string

interface PrintJob {
  /** Order id. Ids of the second back end keep their "e" at the beginning. */
  id: string
  printer_id: Id
}

/** A printer list, with what the service knows about brands. */
interface Printers<Printer> {
  printer?: Printer[]
  config?: PrinterConfig
}

/** One page of the list of an online shop's goods, with the cursor for the next one. */
export interface GoodsPage {
  goods?: PrintGoods[]
  cursor_id?: Id
  total_page?: Id
}

const get = async <T>(path: string, fields?: Query) => (await $api.call<T>(path, fields, 'get')).data
const post = async <T>(path: string, fields?: Fields) => (await $api.call<T>(path, fields)).data
const postList = async <T>(path: string, fields?: Fields) => listOf(await post<T[]>(path, fields))

function readPrinters<Printer>(data: Printers<Printer> = {}) {
  const config = withLists(data.config, 'platform', 'print_type', 'width')
  for (const brand of config?.platform ?? []) brand.tip = brandTip(brand)
  return withLists(data, 'printer')
}

/** Calls the service's printing endpoints, and keeps what several printing pages share. */
export const usePrinterStore = defineStore('printer', () => {
  const printerData = ref<Printers<TicketPrinter>>({})
  const labelPrinterData = ref<Printers<LabelPrinter>>({})
  const labelPrintDetail = ref<Partial<LabelPrinter>>({})
  /** The goods that a list loaded last: "全选" ticks these, and the search screen searches them. */
  const goods = ref<PrintGoods[]>([])
  const labelGoods = ref<PrintGoods[]>([])
  const { checkRows, ...checkList } = createCheckList<PrintGoods>(({ source_id }) => source_id ?? '')

  onMerchantEnd(() => {
    printerData.value = {}
    labelPrinterData.value = {}
    labelPrintDetail.value = {}
    goods.value = []
    labelGoods.value = []
    checkList.resetCheckIds()
  })

  async function send(path: string, { id, printer_id }: PrintJob) {
    const { baseUrl, orderId } = orderRoot(id)
    await get(`${baseUrl}/printer/${path}/`, { id: orderId, printer_id })
    $toast('成功发送打印任务')
  }

  return {
    printerData,
    labelPrinterData,
    labelPrintDetail,
    goods,
    labelGoods,
    ...checkList,
    checkAll: (isChecked: boolean) => checkRows(isChecked ? goods.value : []),
    checkLabelGoodsAll: (isChecked: boolean) => checkRows(isChecked ? labelGoods.value : []),

    /** Where an order can be printed: the printers of its dispatch shop. */
    async shopPrinterList(id: string) {
      const { baseUrl, orderId } = orderRoot(id)
      return listOf(await get<PrintTarget[]>(`${baseUrl}/printer/shopPrinterList/`, { id: orderId }))
    },
    print: (job: PrintJob) => send('print', job),
    cloudBoxPrint: (job: PrintJob) => send('cloudBoxPrint', job),

    async getPrinter() {
      printerData.value = readPrinters(await get<Printers<TicketPrinter>>('/printer/'))
      return printerData.value
    },
    getPrinterDetail: (id: Id) => get<TicketPrinter>('/printer/detail/', { id }),
    getPrinterStatus: (id: Id) => get<{ id: Id; status: PrinterStatus }>('/printer/status/', { id }),
    printerSubmit: (printer: Fields) => post('/printer/submit/', printer),
    printerDel: (id: Id) => get('/printer/delete/', { id }),
    testPrint: (id: Id) => get('/printer/testPrint/', { id }),
    clearHistory: (id: Id) => get('/printer/clearHistory/', { id }),
    /**
     * Reads the text of the QR code on a printer. For a cloud box, which connects an office printer to the service,
     * `platform` is "box".
     */
    parseCode: (platform: string, qr_code: string) =>
      post<{ machine_code?: string; machine_sign?: string }>('/printer/parseCode/', { platform, qr_code }),
    printerEleme: (is_print: 0 | 1) => get('/printer/eleme/', { is_print }),
    getPrinterTab: () => postList<PrinterTab>('/printer/printViewTab/'),

    getTemplatesConfig: () =>
      post<Record<string, { value: string; name: string }>>('/printer/getTemplatesConfig/'),
    getTemplate: (type: string) => post<{ tpl_model?: TemplateModule[] }>('/printer/getTemplate/', { type }),
    saveTemplate: (type: string, modules: TemplateModule[]) =>
      post('/printer/saveTemplate/', { tpl_model: writeJson(modules), type }),
    resetTemplate: (type: string) => post('/printer/resetTemplate/', { platform: '', type }),
    getAFourTemplate: () => post<{ id: Id; title: string; tpl_img: string }[]>('/printer/getAFourTemplate/'),

    getPlan: () => postList<PrintPlan>('/printer/plan/'),
    getPlanInfo: (id: Id) => post<PrintPlan>('/printer/planInfo/', { id }),
    planSubmit: (plan: Fields) => post('/printer/planSubmit/', plan),
    deletePlan: (id: Id) => post('/printer/deletePlan/', { id }),
    /** The goods categories of an online shop. */
    getPlanCategory: (fields: Fields) => postList<{ id: Id; name: string }>('/plans/category/', fields),
    getPlanGoods: (query: Query) => get<GoodsPage>(`${goodsRoot(query.tag)}/plans/goods/`, query),
    plansRelate: (fields: Fields) => post(`${goodsRoot(fields.channel_tag)}/plans/relate/`, fields),

    getCardSettings: (shop_id: Id) => post<CardSettingsReply>('/printercard/getCardSettings/', { shop_id }),
    saveCardSetting: (settings: Fields) => post('/printercard/saveCardSetting/', settings),
    cloudPrintCard: (card: Fields) => post('/printercard/cloudPrintCard/', card),

    getCloudList: (type: number) => postList<CloudBox>('/printerbox/getCloudBoxList/', { type }),
    getCloudDetail: (id: Id) => post<CloudBox>('/printerbox/getCloudDetail/', { id }),
    /** The states of cloud boxes by their id. A box that is missing in the reply is offline. */
    getCloudStatus: (fields: Fields) =>
      post<Record<string, PrinterStatus>>('/printerbox/getCloudStatus/', fields),
    /** The printers that are connected to a cloud box. */
    getCloudPrinter: (box: Fields) =>
      postList<{ printer_id: Id; value: string }>('/printerbox/getCloudPrinter/', box),
    cloudSubmit: (box: Fields) => post('/printerbox/cloudSubmit/', box),
    cloudDelete: (id: Id) => post('/printerbox/cloudDelete/', { id }),

    async getLabel() {
      labelPrinterData.value = readPrinters(await get<Printers<LabelPrinter>>('/printer/label/'))
      return labelPrinterData.value
    },
    async getPrinterLabelDetail(id: Id) {
      labelPrintDetail.value = (await get<LabelPrinter>('/printer/labelDetail/', { id })) ?? {}
      return labelPrintDetail.value
    },
    printerLabelSubmit: (printer: Fields) => post('/printer/labelSubmit/', printer),
    async labelDel(id: Id) {
      labelPrintDetail.value = (await get<LabelPrinter>('/printer/labelDelete/', { id })) ?? {}
    },
    printerLabelGoods: (fields: Fields) =>
      post<GoodsPage>(`${goodsRoot(fields.tag)}/printer/labelChannelGoods/`, fields),
    printerLabelCategory: (fields: Fields) =>
      postList<{ id: Id; name: string }>(`${goodsRoot(fields.tag)}/printer/labelCategory/`, fields),
    printerGoodsSubmit: (fields: Fields) => post('/printer/saveLabelGoods/', fields),
  }
})
