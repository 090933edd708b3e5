import type { AuthInfo, LogisticEntry, TemplateField } from '@/types/logistic'
import type { LogisticHost } from '../host'

/** Binds a provider to the shop that a page has in view, in the way that the service tells. */
export function useLogisticBinding(host: LogisticHost) {
  /** A tap on a provider. `is_rebind`: the shop's account with it gives way to another one. */
  async function onClickLogistic(entry: LogisticEntry, { is_rebind = false }: { is_rebind?: boolean } = {}) {
    void [host, entry, is_rebind]
  }

  /** The form that a provider describes. */
  function openForm(template: TemplateField[], info: AuthInfo) {
    void [template, info]
  }

  return { onClickLogistic, openForm }
}
