import { level } from '@/styles/tokens'
import type { ShopGroups } from '@/types/goods'
import { $confirmNew } from '@/utils/dialog'
import { openSheet } from '@/utils/popup'
import type { ShopId } from './shopGroups'

/** Asks to which of these online shops a goods is to go. Rejects when nothing is to be published. */
export const chooseTargets = (groups: ShopGroups) =>
  openSheet<ShopId[]>((sheet) => ({
    component: () => import('./TargetShops.vue'),
    options: { groups },
    events: {
      confirm: (ids: ShopId[]) =>
        // A second thought leaves the choice as it is.
        void $confirmNew({ title: '确认同步到已选择的店铺？' }).then(
          () => sheet.answer(ids),
          () => {},
        ),
      close: () => sheet.close(),
    },
    // It waits with its page behind another.
    id: 'page-popup',
    position: 'right',
    showHeader: false,
    zIndex: level.drawer,
  }))
