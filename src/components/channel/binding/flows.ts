import { useSubmit } from '@/composables/useSubmit'
import {
  CHANNEL_DAOJIA,
  CHANNEL_DOUDIAN,
  CHANNEL_DOUYIN,
  CHANNEL_EBAI,
  CHANNEL_OTHER,
  CHANNEL_TIKTOK,
  CHANNEL_TIKTOKTG,
  CHANNEL_VELMORATG,
  CHANNEL_WEIDIAN,
  CHANNEL_WEIMOB,
} from '@/lib/const/channel'
import type { ChannelAuthMode } from '@/types/channel'
import type { PopupOptions } from '@/utils/popup'
import { openBindingSheet, type Binding } from './binding'
import { contact, modeSteps } from './modeSteps'
import ModeChoice from './ModeChoice.vue'

type Flow = (binding: Binding) => unknown

const titleOf = ({ info }: Binding) => info.name || '授权店铺'

/** For platforms with several ways to bind a shop. `steps` holds a function for each way. */
const chooseMode =
  (steps: (typeof modeSteps)[string]): Flow =>
  (binding) => {
    const { tag, info } = binding
    const { submit } = useSubmit()
    const hasStep = ({ callback }: ChannelAuthMode) => Object.hasOwn(steps, callback)

    function run(mode: ChannelAuthMode) {
      binding.report(`__${mode.flag}`)
      return steps[mode.callback]!(binding, mode)
    }

    if (steps === modeSteps[CHANNEL_EBAI] && info.auth_modes && info.auth_modes.length < 2) {
      const [only] = info.auth_modes
      return only && hasStep(only) && run(only)
    }

    return openBindingSheet((sheet) => ({
      title: titleOf(binding),
      component: ModeChoice,
      options: { binding },
      events: {
        confirm: (mode: ChannelAuthMode) =>
          submit(async () => {
            if (!hasStep(mode)) return
            // For 微店, the sheet stays open until the platform's page is found, so that the user can retry.
            if (tag !== CHANNEL_WEIDIAN) sheet.close()
            await run(mode)
            sheet.close()
          }),
      },
    }))
  }

/** For platforms whose shops merchants can't bind themselves: they can contact the support staff. */
function askStaff(binding: Binding) {
  const { name, info } = binding
  const title = `${name}暂不支持自主绑定`
  const desc = '您可以联系我们客服，我们来帮您进行绑定。'
  const mode = { id: 0, title, desc, label: '', flag: 'contact', text: '联系客服', callback: 'contact' }
  const ownInfo = { name, title, desc, auth_modes: [mode] }
  return chooseMode(contact)({ ...binding, info: info.auth_modes?.length ? info : ownInfo })
}

/** For platforms with a dialog of their own. It binds the shop and emits `done`. */
const openDialog =
  (component: PopupOptions['component'], title: (binding: Binding) => string): Flow =>
  (binding) =>
    openBindingSheet((sheet) => ({
      title: title(binding),
      component,
      options: { binding },
      events: { done: () => sheet.close() },
    }))

const accountTitle = ({ name }: Binding) => name || '店铺授权'
const bindAccount = openDialog(() => import('./AccountShop.vue'), accountTitle)

/** How shops are bound, by platform. "waiter" stands for all platforms whose shops the service's staff bind. */
export const flows: Record<string, Flow> = {
  ...Object.fromEntries(Object.entries(modeSteps).map(([tag, steps]) => [tag, chooseMode(steps)])),
  waiter: askStaff,
  [CHANNEL_VELMORATG]: ({ tag, info, openBrowser }) =>
    openBrowser({ title: '授权绑定', channel: tag, url: info.url }),
  [CHANNEL_TIKTOK]: bindAccount,
  [CHANNEL_DOUDIAN]: bindAccount,
  [CHANNEL_TIKTOKTG]: bindAccount,
  [CHANNEL_DOUYIN]: openDialog(() => import('./Douyin.vue'), accountTitle),
  [CHANNEL_DAOJIA]: openDialog(() => import('./Daojia.vue'), titleOf),
  [CHANNEL_WEIMOB]: openDialog(
    () => import('./Weimob.vue'),
    () => '微盟',
  ),
  [CHANNEL_OTHER]: openDialog(
    () => import('./OtherShop.vue'),
    () => '创建店铺',
  ),
}
