/*
 * Reads, saves and resets the merchant's ticket templates, kept as one list of modules for each
 * ticket type. Saving checks the type, then the text, then each line, and stores the list only at
 * the end, so a refused template changes nothing.
 */
import type { TemplateModule } from '@/types/ticket'
import { found, refuse } from '../reply'
import { defaultTemplate, seedTemplates, ticketTypes } from '../seed/templates'
import { area } from '../service'
import type { Merchant } from '../world'

function templateOf(merchant: Merchant, type = '') {
  return found(merchant.part(seedTemplates)[type], '小票类型不存在')
}

function readModules(text = ''): TemplateModule[] {
  // Stays undefined when the text can't be parsed, so broken JSON, empty text and JSON that is no
  // list all end in the same refusal.
  let modules: unknown
  try {
    modules = JSON.parse(text)
  } catch {}
  if (!Array.isArray(modules)) throw refuse('模版格式错误')
  return modules
}

/** What is printed on an order's tickets, and how. */
export default area(({ main }) => {
  main.post('/printer/getTemplatesConfig/', () =>
    Object.fromEntries(ticketTypes.map((type) => [type.value, type])),
  )
  main.post('/printer/getTemplate/', ({ fields, merchant }) => ({
    tpl_model: templateOf(merchant, fields.type),
  }))
  main.post('/printer/saveTemplate/', ({ fields, merchant }) => {
    // Called only for its check: it stops types that have no template, so `fields.type` is known
    // to be set below.
    templateOf(merchant, fields.type)
    const modules = readModules(fields.tpl_model)
    const lines = modules.flatMap(({ child }) => Object.values(child ?? {}))
    if (lines.some(({ properties: { content = '' } }) => typeof content !== 'string')) {
      throw refuse('图片地址无效')
    }
    merchant.part(seedTemplates)[fields.type!] = modules
  })
  main.post('/printer/resetTemplate/', ({ fields, merchant }) => {
    templateOf(merchant, fields.type)
    merchant.part(seedTemplates)[fields.type!] = defaultTemplate(fields.type!)
  })
})
