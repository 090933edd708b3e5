/*
 * Loads the ticket template for the page's `type`, lets the user edit it in `tplData` and sends it
 * back as a whole. `take` sets both `tplData` and the clone that it is compared with; a difference
 * between them is an unsaved change. A save uploads pictures, merges the user's changes into a
 * fresh read, writes the result, takes it over and then reads it once more. Saving, resetting and
 * testing go through one `submit`, whose `isSending` also tells the leave guard when to wait.
 */
import { computed, ref, watch } from 'vue'
import { showFailure } from '@/api'
import { lostChanges } from '@/composables/lostChanges'
import { usePageInput } from '@/composables/pageInput'
import { pickOne } from '@/composables/pickers'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { UPLOAD_FLAG_ORDER_PRINTER } from '@/config/upload'
import { useAppStore } from '@/store/modules/app'
import { usePrinterStore } from '@/store/modules/printer'
import { level } from '@/styles/tokens'
import type { TemplateModule } from '@/types/ticket'
import { deepClone, isObjectValueEqual, listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { openSheet } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'
import { canPrint, moveModule, pictureOf } from './modules'
import { tplMaps } from './previews'
import { useLeaveGuard } from './useLeaveGuard'

/** Modules without settings. */
const fixed = ['newline', 'invoice']

/** The template of one kind of ticket: what is printed, in which order and how. */
export function useTemplateEditor() {
  const input = usePageInput<{ type: string }>()
  const type = computed(() => input.value.type ?? '')
  const printers = usePrinterStore()
  const printerConfig = computed(() => printers.printerData.config)
  const canColor = computed(() => !!printerConfig.value?.template?.set_font_color)

  const tplData = ref<TemplateModule[]>([])
  /** The modules as they were last loaded or saved. */
  let deepCloneTplData: TemplateModule[] = []
  // Notes that a write may have arrived although its answer didn't; the clone then no longer tells
  // what is stored.
  const lost = lostChanges<'modules'>()

  /** Replaces the modules inside the same array, which the open sheet "添加模块" may be using. */
  function take(modules: TemplateModule[]) {
    const copies = modules.map((module) => ({ ...module, is_editing: false }))
    tplData.value.splice(0, Infinity, ...copies)
    // Cloned after the editing marks were added, so both sides start out equal.
    deepCloneTplData = deepClone(tplData.value)
    lost.forget()
  }

  const getPrinterTemplate = async () => listOf((await printers.getTemplate(type.value))?.tpl_model)
  const template = useLoad(getPrinterTemplate, () => type.value)
  // Runs at once when the data changes, so loaded data never stands beside the former modules.
  // Data that is undefined empties the list.
  watch(
    () => template.data,
    (modules = []) => take(modules),
    { flush: 'sync' },
  )
  /** Saving a template that failed to load would overwrite the real one. */
  const canSave = computed(() => template.data !== undefined && !template.isFailed)
  // Without a loaded template nothing counts as changed, so the leave guard doesn't ask.
  const isChanged = () =>
    canSave.value && (lost.has('modules') || !isObjectValueEqual(deepCloneTplData, tplData.value))

  // What is left out here stays in `tplData` and is saved with the rest.
  const shown = computed(() =>
    tplData.value.filter(
      (module) => module.is_show && tplMaps[module.type] && canPrint(module, printerConfig.value),
    ),
  )
  // Unlike `shown`, this counts types without a preview too.
  const filterNum = computed(
    () => tplData.value.filter((module) => !module.is_show && canPrint(module, printerConfig.value)).length,
  )

  // `chosen` must be an element read from `tplData`; a copy isn't identical and would leave
  // nothing marked. Without an argument the marks are cleared.
  function select(chosen?: TemplateModule) {
    for (const module of tplData.value) module.is_editing = module === chosen
  }

  // Deleting only hides a module, which keeps its settings.
  const delTpl = (module: TemplateModule) => void (module.is_show = false)

  // The first tap marks a module, and a tap on the marked one opens its settings.
  async function editTpl(module: TemplateModule) {
    if (!module.is_editing) return select(module)
    if (fixed.includes(module.type)) return
    await openSheet<void>((sheet) => ({
      title: '编辑',
      component: () => import('./TplSetting.vue'),
      options: { tplData: module },
      events: { delTpl: sheet.answer },
      zIndex: level.sheet,
    }))
    // The sheet answers only to its `delTpl` event, so getting here means that the module is to
    // go.
    delTpl(module)
  }

  // The marked module is the one being dragged; without a mark the new order is ignored.
  function sortTpl(order: TemplateModule[]) {
    const dragged = order.find(({ is_editing }) => is_editing)
    if (dragged) tplData.value = moveModule(tplData.value, order, dragged)
  }

  const addTpl = () =>
    openSheet<void>((sheet) => ({
      title: '添加模块',
      component: () => import('./ModelSelector.vue'),
      options: { tplData: tplData.value, printerConfig: printerConfig.value },
      events: { close: () => sheet.close() },
      zIndex: level.sheet,
    }))

  /** Uploads the pictures that were chosen since the last save. If one fails, the others stay uploaded. */
  async function uploadImg() {
    const uploads = tplData.value.map(async (module) => {
      const picture = pictureOf(module)
      if (!picture?.content || typeof picture.content === 'string') return
      const { file } = picture.content
      const { data } = await useAppStore().upload({ file, type: UPLOAD_FLAG_ORDER_PRINTER })
      // Stored in the module right away, so the next save skips this picture.
      picture.content = data!.url!
    })
    // Waits for all uploads, so that none is still changing a module when the failure is thrown.
    const failure = (await Promise.allSettled(uploads)).find(({ status }) => status === 'rejected')
    if (failure) throw (failure as PromiseRejectedResult).reason
  }

  const { isSending, submit } = useSubmit()

  const save = () =>
    underMask(async () => {
      // Comes first, so a failed upload ends the save before anything is written.
      await uploadImg()
      // The clone has no marked module, so the marks go before modules are compared with it.
      select()
      // A colleague may have changed the rest meanwhile. After a lost answer all may be the user's.
      const now = lost.has('modules') ? [] : await getPrinterTemplate()
      // Gives -1 for a type that the service doesn't have; `now[-1]` is undefined, and the user's
      // module is sent.
      const placeNow = ({ type }: TemplateModule) => now.findIndex((each) => each.type === type)
      const isMoved = tplData.value.some(({ type }, at) => type !== deepCloneTplData[at]?.type)
      // The copy keeps `sort` from reordering `tplData` while the save is still under way.
      const order = isMoved ? tplData.value : [...tplData.value].sort((a, b) => placeNow(a) - placeNow(b))
      const modules = order.map((module, index) => {
        // A module equal to one in the clone is untouched, and the service's present version of it
        // is sent. A changed one is sent whole.
        const isOwn = !deepCloneTplData.some((former) => isObjectValueEqual(former, module))
        const { is_editing: _mark, ...fields } = isOwn ? module : (now[placeNow(module)] ?? module)
        return { ...fields, sort: index + 1 }
      })
      await lost.save(isChanged() ? ['modules'] : [], () => printers.saveTemplate(type.value, modules))
      take(modules)
      $toast('保存成功')
      // Not awaited, so the mask needn't stay for this read; `renew` reports its own failures.
      void renew()
    })

  /** Shows what the service has made of a saved template, unless the user has changed or loaded it since. */
  async function renew() {
    // `take` makes a new clone each time, so a different one later means a load or save in
    // between.
    const saved = deepCloneTplData
    try {
      const modules = await getPrinterTemplate()
      if (deepCloneTplData === saved && !isChanged()) take(modules)
    } catch (error) {
      showFailure(error)
    }
  }

  const resetTpl = () =>
    submit(async () => {
      await $confirmNew({ title: '确认要恢复默认吗？', titleAlign: 'center' })
      await underMask(async () => {
        await lost.save(['modules'], () => printers.resetTemplate(type.value))
        $toast('已恢复默认模版')
        // The watcher above hands the loaded template to `take`.
        await template.load()
      })
    })

  const onTest = (id: number | string) =>
    underMask(async () => {
      await printers.testPrint(id)
      $toast('发送成功')
    })

  const testTpl = () =>
    submit(async () => {
      const { printer: list = [] } = printers.printerData
      if (!list.length) return $toast('还未绑定打印机，无法测试小票')
      if (list.length === 1) {
        // Calls `save` itself, as this already runs inside `submit`.
        await whileHere(save())
        await $confirmNew({ title: '确认发送打印机测试打印任务吗？', titleAlign: 'center' })
        return onTest(list[0]!.id)
      }
      const { key } = await pickOne({
        title: '选择打印机',
        itemData: Object.fromEntries(list.map(({ id, print_name }) => [id, print_name])),
        zIndex: level.drawer,
      })
      // Object keys are texts, so a numeric id such as 7 has to be compared as '7'.
      const chosen = list.find(({ id }) => String(id) === String(key))
      if (chosen?.printer_status !== 'online') return $toast('此打印机不在线')
      return onTest(chosen.id)
    })

  useLeaveGuard(isChanged, isSending)

  return {
    type,
    tplData,
    template,
    canSave,
    canColor,
    shown,
    filterNum,
    editTpl,
    delTpl,
    sortTpl,
    addTpl,
    saveTpl: () => submit(save),
    resetTpl,
    testTpl,
  }
}
