import { useRouter } from 'vue-router'
import { showFailure } from '@/api'
import PermissionHint from '@/components/kit/PermissionHint.vue'
import { Config } from '@/config'
import { platform, type Permission } from '@/platform'
import { level } from '@/styles/tokens'
import { $confirmNew, askYesNo } from '@/utils/dialog'
import { Popup } from '@/utils/popup'

const album =
  '便于您使用该功能上传您的照片/图片/视频及用于更换头像、发布产品/需求、下载、与客服沟通等场景中读取和写入相册和文件内容'

/** Permissions that are requested together, with a text that explains them. */
const permissionMap = {
  CAMERA_EXTERNAL_STORAGE: {
    names: ['READ_EXTERNAL_STORAGE', 'WRITE_EXTERNAL_STORAGE', 'CAMERA'],
    title: '相机/相册权限说明',
    content: album,
  },
  EXTERNAL_STORAGE: {
    names: ['READ_EXTERNAL_STORAGE', 'WRITE_EXTERNAL_STORAGE'],
    title: '相册权限说明',
    content: album,
  },
  CAMERA: {
    names: ['CAMERA'],
    title: '相机权限说明',
    content: '沃岚需要在扫描二维码、拍照等服务访问您的相机',
  },
  ACCESS_FINE_LOCATION: {
    names: ['ACCESS_FINE_LOCATION'],
    title: '位置权限说明',
    content: '沃岚需要在门店选址等服务访问您的位置',
  },
} satisfies Record<string, { names: Permission[]; title: string; content: string }>
export type PermissionKey = keyof typeof permissionMap

/** iOS itself asks for permissions. The client only has something to say after a refusal. */
const iosRefusals: { [key in PermissionKey]?: { name: Permission; title: string } } = {
  CAMERA: { name: 'CAMERA', title: '相机权限已被拒绝，请手动前往设置' },
  EXTERNAL_STORAGE: { name: 'READ_EXTERNAL_STORAGE', title: '相册权限已被拒绝，请手动前往设置' },
}

/** 1: granted, or nothing to ask. 0: refused this time. -1: refused for ever. A record: why the phone could not ask. */
type Answer = 1 | 0 | -1 | { code: number; message: string }

/** Opens the app's page in the phone's settings. */
export const gotoAppPermissionSetting = () => platform.system.openSettings('app').catch(showFailure)

/** Whether the location may be read. A location service that is off looks like a refusal here. */
export const checkSystemEnableLocation = async () =>
  (await platform.system.permission('ACCESS_FINE_LOCATION')) !== 'denied'

const brands: [RegExp, string][] = [
  [/iphone/, 'iphone'],
  [/huawei|honor/, 'huawei'],
  [/oppo|pacm00/, 'oppo'],
  [/vivo/, 'vivo'],
  [/mi |redmi|mix /, 'xiaomi'],
  [/sm-/, 'samsung'],
]

/** The phone's brand, from the user agent. */
export const judgeBrand = (agent = navigator.userAgent) =>
  brands.find(([mark]) => mark.test(agent.toLowerCase()))?.[1] ?? 'default'

async function ask({ names, title, content }: (typeof permissionMap)[PermissionKey]): Promise<Answer> {
  const hint = Popup.new({
    component: PermissionHint,
    options: { title, content },
    position: 'notify-top',
    zIndex: level.top,
  })
  hint.show()
  try {
    const { granted, refused, refusedForever } = await platform.system.askPermissions(names)
    if (refusedForever.length) return -1
    return granted.length && !refused.length ? 1 : 0
  } catch (error) {
    const { code = 0, message = '' } = error as { code?: number; message?: string }
    return { code, message }
  } finally {
    hint.destroy()
  }
}

/**
 * Asks for the permissions that a feature needs, because Huawei phones don't do so by themselves. Don't wait for the
 * result: start the feature at the same time. On iOS, who doesn't want to change a refusal leaves the page; `stays` is
 * for widgets in forms, which would be lost.
 */
export function usePermission({ stays = false } = {}) {
  const router = useRouter()

  async function checkIos(key: PermissionKey) {
    const refusal = iosRefusals[key]
    if (!refusal || (await platform.system.permission(refusal.name)) !== 'denied') return
    const question = { title: refusal.title, titleAlign: 'center', confirmBtnText: '立即设置' } as const
    void askYesNo(question).then((opens) => {
      if (opens) void gotoAppPermissionSetting()
      else if (!stays) router.back()
    })
  }

  async function premissionCheck(key: PermissionKey): Promise<Answer> {
    if (Config.device.isIOS) {
      await checkIos(key)
      return 1
    }
    const group = permissionMap[key]
    const states = await Promise.all(group.names.map(platform.system.permission))
    if (!states.includes('undetermined')) return 1
    const answer = await ask(group)
    if (answer === -1) {
      const message = '操作权限已被拒绝，请手动前往设置'
      const question = { title: '提示', titleAlign: 'center', message, confirmBtnText: '立即设置' } as const
      void $confirmNew(question).then(gotoAppPermissionSetting)
    }
    return answer
  }

  return { premissionCheck }
}
