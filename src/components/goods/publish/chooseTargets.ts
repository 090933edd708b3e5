import { level } from '@/styles/tokens'
import type { ShopGroups } from '@/types/goods'
import { $confirmNew } from '@/utils/dialog'
import { openSheet } from '@/utils/popup'
import type { ShopId } from './shopGroups'

/** Asks in which of these online shops to publish a goods item. Rejects if the user leaves. */
export const chooseTargets = (groups: ShopGroups) =>
  openSheet<ShopId[]>((sheet) => ({
    component: () => import('./TargetShops.vue'),
    options: { groups },
    events: {
      confirm: (ids: ShopId[]) =>
        // If the user says no, the sheet with the chosen shops stays open.
        void $confirmNew({ title: '确认同步到已选择的店铺？' }).then(
          () => sheet.answer(ids),
          () => {},
        ),
      close: () => sheet.close(),
    },
    // With this id the sheet belongs to its page: it waits there with the choice while another page is open.
    id: 'page-popup',
    position: 'right',
    showHeader: false,
    zIndex: level.drawer,
  }))
