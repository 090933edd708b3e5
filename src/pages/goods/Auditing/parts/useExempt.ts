import { useControlRows } from '@/components/goods/control/useControlRows'
import { useSubmit } from '@/composables/useSubmit'
import { level } from '@/styles/tokens'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'
import type { ExemptAccount } from './ExemptForm.vue'

/** Accounts whose new prices need no review. */
export function useExempt() {
  const { submit } = useSubmit()
  const list = useControlRows<ExemptAccount>({
    path: '/set/accountList/',
    size: 20,
    fields: () => ({ pagesize: 20 }),
    join: (known, added) => [...added, ...known],
  })

  async function openForm(id: ExemptAccount['id']) {
    await openSheet<void>((sheet) => ({
      title: '添加免审账号',
      component: () => import('./ExemptForm.vue'),
      options: { id },
      events: { saved: sheet.answer, cancel: () => sheet.close('cancel') },
      zIndex: level.sheet,
    }))
    void list.restart()
  }

  const exempdelete = (account: ExemptAccount) =>
    submit(async () => {
      await list.remove(account, '确认删除该免审账号？', '/set/accountDelete/')
      $toast('删除成功')
    })

  return { list, openForm, exempdelete }
}
