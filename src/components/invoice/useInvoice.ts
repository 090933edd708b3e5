import { computed } from 'vue'
import { $api } from '@/api'
import { usePageInput } from '@/composables/pageInput'
import { useLoad } from '@/composables/useLoad'
import type { InvoiceConfig, InvoiceRecord } from '@/types/invoice'
import { underMask } from '@/utils/toast'

/**
 * Loads an invoice, and as `config` the names of its codes and the reasons to choose from. Either can come first or
 * fail alone.
 */
export function useInvoice(operation: 'detail' | 'resend') {
  const { invoice_id = 0 } = usePageInput<{ invoice_id: string | number }>().value
  const ask = <T extends object>(path: string, fields: Record<string, string | number>) =>
    underMask(async () => (await $api.call<T>(path, fields)).data ?? ({} as T))

  const config = useLoad(() => ask<InvoiceConfig>('/fapiao/getConfig/', { type: operation }))
  const invoice = useLoad(() => ask<InvoiceRecord>('/fapiao/getDetail/', { invoice_id, module: 'juhe' }))
  const isAnswered = computed(() => invoice.isFailed || invoice.data !== undefined)

  return { invoice_id, config, invoice, isAnswered }
}
