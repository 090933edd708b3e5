/*
 * Binds the wallet addresses to pages loaded on entry. The records are siblings, so the journal's
 * detail page replaces its list instead of being shown inside it.
 */
import type { RouteRecordRaw } from 'vue-router'
import { page } from '../page'

export default [
  { path: '/wallet', name: 'wallet', component: page('wallet/index') },
  { path: '/wallet/juhe', name: 'walletJuhe', component: page('wallet/juhe/index') },
  { path: '/wallet/pps', name: 'walletPps', component: page('wallet/pps/index') },
  { path: '/wallet/journal/list', name: 'walletJournalList', component: page('wallet/journal/list/index') },
  {
    path: '/wallet/journal/detail',
    name: 'walletJournalDetail',
    component: page('wallet/journal/detail/index'),
  },
] satisfies RouteRecordRaw[]
