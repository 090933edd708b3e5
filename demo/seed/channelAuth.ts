import { CHANNEL_EBAI, CHANNEL_RIDAVOVOV, CHANNEL_SWIFTBUY, CHANNEL_VELMORA } from '@/lib/const/channel'
import type { ChannelAuthMode } from '@/types/channel'

type Mode = Omit<ChannelAuthMode, 'desc'> & { tips: string }

/** The usual ways to bind a shop, by who takes its orders now: `id` and `other` are what the service calls them. */
const authModes = (
  merchantApp: string,
  usedApp: string,
  id: number,
  other: number,
): { auth_modes: Mode[] } => ({
  auth_modes: [
    {
      id,
      title: merchantApp,
      tips: `未绑定其他系统，使用${usedApp}接单和打印`,
      label: '',
      flag: 'auth',
      text: '开始授权店铺',
      callback: 'auth',
    },
    {
      id,
      title: '无线云打印机',
      tips: '使用如飞鹅、芯烨云、易联云等无线云打印机接单',
      label: '',
      flag: 'pre_auth_bind_printer',
      text: '绑定打印机',
      callback: 'preAuthBindPrinter',
    },
    {
      id: other,
      title: '其他接单系统',
      tips: '使用其他系统接单，如收银系统或运营系统接单',
      label: '',
      flag: 'conflict_free_auth',
      text: '开始授权店铺',
      callback: 'conflictFreeAuth',
    },
  ],
})
const velmoraModes = (id: number) => authModes('维墨商家版', '维墨外卖商家端', id, 16)

export const CHANNEL_AUTH_INFO_MAP: Record<string, { auth_modes: Mode[] }> = {
  [CHANNEL_VELMORA]: velmoraModes(2),
  [CHANNEL_SWIFTBUY]: velmoraModes(0),
  [CHANNEL_RIDAVOVOV]: velmoraModes(0),
  [CHANNEL_EBAI]: authModes('饿了么商家版', '饿了么外卖商家端', 19, 272),
}
