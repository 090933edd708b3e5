/*
 * Lists accounts, adds one through a sheet and deletes one after a question. useControlRows holds
 * the rows, and both changes are sent through the shared helpers for sending, sendFrom and submit.
 */
import { $api } from '@/api'
import { useControlRows } from '@/components/goods/control/useControlRows'
import { sendFrom } from '@/composables/sendButtons'
import { useSubmit } from '@/composables/useSubmit'
import { API_GOODS } from '@/config/settings'
import { level } from '@/styles/tokens'
import type { ExemptAccount } from '@/types/goods'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'

/** The accounts whose new prices need no review. */
export function useExempt() {
  const { submit } = useSubmit()
  const list = useControlRows<ExemptAccount>({
    path: '/set/accountList/',
    size: 20,
    fields: () => ({ pagesize: 20 }),
    // Added rows go above the known ones: known [3, 4] and added [1, 2] give [1, 2, 3, 4].
    join: (known, added) => [...added, ...known],
  })

  const openForm = (id: ExemptAccount['id']) =>
    openSheet<unknown>((sheet) => {
      // The sheet's save event supplies account_id, while `id` stays the one that the sheet was
      // opened with.
      const { confirm, beforeClose } = sendFrom(sheet, (account_id: ExemptAccount['account_id']) =>
        $api.call(`${API_GOODS}/set/accountSave/`, { id, account_id }),
      )
      return {
        title: '添加免审账号',
        component: () => import('./ExemptForm.vue'),
        options: { id },
        events: { save: confirm, cancel: () => sheet.close('cancel') },
        beforeClose,
        zIndex: level.sheet,
      }
    })

  const exempdelete = (account: ExemptAccount) =>
    submit(async () => {
      // The toast waits for this, so a removal that rejects isn't reported as done.
      await list.remove(account, '确认删除该免审账号？', '/set/accountDelete/')
      $toast('删除成功')
    })

  return { list, openForm, exempdelete }
}
