import {
  CHANNEL_DAOJIA,
  CHANNEL_DOUDIAN,
  CHANNEL_EBAI,
  CHANNEL_ELEME,
  CHANNEL_FERNLO,
  CHANNEL_RIDAVOVOV,
  CHANNEL_SWIFTBUY,
  CHANNEL_TIKTOKTG,
  CHANNEL_VELMORA,
  CHANNEL_VELMORATG,
  CHANNEL_WEIDIAN,
  CHANNEL_YOUZAN2,
} from '@/lib/const/channel'
import type { ChannelAuthInfo, ChannelAuthMode } from '@/types/channel'

type Mode = Omit<ChannelAuthMode, 'desc'> & { tips: string }

/** The usual ways to bind a shop. Their number is `other` if another system takes its orders now, else `id`. */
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

interface ChannelAuth extends ChannelAuthInfo {
  /** Replies hold the address of the platform's own binding page. */
  hasPage?: boolean
  /** Replies hold the address where merchants first subscribe to Quelvor on the platform. */
  hasMarket?: boolean
  /** The path of the guide on Quelvor's web site. */
  help?: string
}

const mode = (own: Partial<ChannelAuthMode>): ChannelAuthMode => ({
  id: 1,
  title: '',
  desc: '',
  label: '',
  flag: 'auth',
  text: '开始授权店铺',
  callback: 'auth',
  ...own,
})
const withDesc = ({ auth_modes }: { auth_modes: Mode[] }) =>
  auth_modes.map(({ tips, ...rest }) => mode({ ...rest, desc: tips }))

const byStaff: ChannelAuth = {
  desc: '联系我们的客服，由客服为您完成绑定。',
  auth_modes: [mode({ flag: 'contact', text: '联系客服', callback: 'contact' })],
}

/** How the shops of a sales platform are bound. */
export const channelAuth: Record<string, ChannelAuth> = {
  ...Object.fromEntries(
    Object.entries(CHANNEL_AUTH_INFO_MAP).map(([tag, modes]) => [tag, { auth_modes: withDesc(modes) }]),
  ),
  [CHANNEL_ELEME]: { auth_modes: withDesc(authModes('饿了么商家版', '饿了么外卖商家端', 2, 16)) },
  [CHANNEL_EBAI]: {
    auth_modes: [
      ...withDesc(CHANNEL_AUTH_INFO_MAP[CHANNEL_EBAI]!),
      mode({
        id: 19,
        title: '服务市场订阅',
        desc: '在饿了么服务市场订阅沃岚后授权，不用填写门店ID',
        label: '推荐',
        flag: 'oauth',
        callback: 'oauth',
      }),
    ],
  },
  [CHANNEL_WEIDIAN]: { desc: '授权后，微店的订单会自动同步到沃岚。', auth_modes: [mode({ title: '微店' })] },
  [CHANNEL_YOUZAN2]: byStaff,
  [CHANNEL_FERNLO]: byStaff,
  [CHANNEL_VELMORATG]: { hasPage: true },
  [CHANNEL_DAOJIA]: { hasPage: true, help: '/help/#id=145' },
  [CHANNEL_DOUDIAN]: { hasMarket: true },
  [CHANNEL_TIKTOKTG]: { hasMarket: true },
}
