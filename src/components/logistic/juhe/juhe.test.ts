/*
 * Mounts a small app with the popup host and an in-memory router, runs two `useJuhe` instances in
 * it and drives their sheets by reading the rendered text and clicking the buttons. Requests end
 * in a mocked `$api.call`, which takes its reply from `answers`, so a test sets the reply before
 * the tap that sends the request. The outcome is read from the sheet, the toast, the route, the
 * recorded requests and the steps of the statistics.
 */
import { createPinia } from 'pinia'
import { createApp, h, type App } from 'vue'
import { createMemoryHistory, createRouter, type Router } from 'vue-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import PopupHost from '@/components/hosts/PopupHost.vue'
import type { JuheResult } from '@/types/logistic'
import { endPopups } from '@/utils/popup'
import { Statistic } from '@/utils/statistic'
import { toast } from '@/utils/toast'
import { useJuhe } from './useJuhe'

/** What the service answers, by path. With an `Error` the request is refused. */
let answers: Record<string, unknown>
/**
 * A path without an entry is answered with `{ data: undefined }`, which `useJuhe` takes for an
 * empty offer.
 */
const call = vi.spyOn($api, 'call').mockImplementation(async (path) => {
  const answer = answers[path]
  if (answer instanceof Error) throw { errno: 0, message: answer.message }
  return { data: answer }
})
const sent = (path: string) => call.mock.calls.filter(([url]) => url === path).map(([, fields]) => fields)
const counted = vi.spyOn(Statistic, 'eventTrig').mockResolvedValue(undefined as never)

let app: App
let router: Router
let juhe: ReturnType<typeof useJuhe>
/** A second `useJuhe` on the same page. */
let other: typeof juhe

beforeEach(async () => {
  vi.clearAllMocks()
  answers = {}
  toast.value = undefined
  document.body.innerHTML = '<div id="app"></div>'
  const routes = ['shopForm', 'walletJuhe', 'webview'].map((name) => ({
    path: `/${name}`,
    name,
    component: {},
  }))
  router = createRouter({ history: createMemoryHistory(), routes: [...routes, { path: '/', component: {} }] })
  await router.push('/')
  // `useJuhe` calls `useRouter`, which needs a running `setup` in an app with the router
  // installed, so `juhe` and `other` are set during `mount`.
  app = createApp({
    setup() {
      juhe = useJuhe('logistic')
      other = useJuhe('logistic')
      return () => h(PopupHost)
    },
  })
  app.use(createPinia()).use(router).mount('#app')
})
afterEach(() => {
  endPopups()
  app.unmount()
})

const sheet = () => document.querySelector('[role=dialog]:has(.btn)')!
const buttons = () => [...sheet().querySelectorAll('.btn')].map((button) => button.textContent!.trim())
/**
 * The sheets import their component dynamically, so the text appears some time after the call that
 * opens them.
 */
const shows = (words: string) => vi.waitFor(() => expect(sheet().textContent).toContain(words))
async function says(words: string) {
  await vi.waitFor(() => expect(toast.value?.text).toContain(words))
  // The button can be tapped again only a moment later.
  await new Promise((resolve) => setTimeout(resolve))
}
/**
 * Searches the whole document, not just `.btn` elements, to reach the companies and the agreement
 * too. Of several matches the last in the document is clicked.
 */
const tap = (name: string) =>
  [...document.querySelectorAll('button')]
    .findLast((each) => each.textContent!.trim().endsWith(name))!
    .click()

const dada = { tag: 'dada', name: '达达秒送', id: 1 }
const uupt = { tag: 'uupt', name: 'UU跑腿', id: 2 }
const failure = { ...uupt, msg: '门店<地址>不详' }
const failed = (own: JuheResult = {}): JuheResult => ({ data: [failure], ...own })
const recharge = ['稍后充值', '立即充值']

// `modify` goes through `Number`: '1' leads to the shop form, while '0', though a non-empty text,
// leads to the support staff. `isEdit` wins over the number of failures, and two failures leave a
// single button.
test.each<[JuheResult, string[], string, string, string[]]>([
  [{ data: [] }, ['uupt'], '开通聚合送', 'UU跑腿聚合送开通成功', recharge],
  [{}, ['dada', 'uupt'], '开通聚合送', '一键开通多配送开通成功', recharge],
  [failed({ modify: '1' }), ['uupt'], '聚合送开通失败通知', 'UU跑腿开通失败', ['暂时不去', '修改您的门店']],
  [failed({ modify: '0' }), ['uupt'], '聚合送开通失败通知', '门店<地址>不详', ['暂时不去', '联系客服']],
  [{ data: [failure, { ...dada, msg: '' }] }, [], '聚合送开通失败通知', '失败原因：门店', ['立即修改']],
  [failed({ isEdit: true }), [], '配送修改失败通知', '将使用旧地址', ['暂时忽略', '再次编辑']],
])('the result %o for %j offers what helps', async (list, tags, title, words, offered) => {
  const tips = list.isEdit ? '将使用旧地址进行发单' : ''
  juhe.juheStatusPopup({ options: { shopId: 302 }, list, tags, _logistic: [dada, uupt], tips })
  await shows(words)
  expect([sheet().querySelector('.head')!.textContent, buttons()]).toEqual([title, offered])
})

test('a shop that has to be corrected opens', async () => {
  juhe.juheStatusPopup({ options: { shopId: 302 }, list: failed({ modify: 1 }) })
  await shows('开通失败')
  tap('修改您的门店')
  await vi.waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/shopForm?id=302'))
})

test('several are opened once some are ticked and the agreement is; the page’s next sheet knows the tick', async () => {
  answers['/logistic/getJuheMultiOpenList/'] = [dada, uupt]
  const path = '/logistic/juheMultiOpen/'
  const reload = vi.fn()
  const areAllOpened = juhe.getJuheList(302, reload)
  await shows('UU跑腿')
  // `tickAll` has ticked both companies beforehand, so these two taps untick them and the request
  // is refused for lack of a choice.
  tap('达达秒送')
  tap('UU跑腿')
  tap('一键开通')
  await says('请选择需要开通的聚合送')
  tap('UU跑腿')
  tap('一键开通')
  await says('请先阅读并同意勾选')
  expect(sent(path)).toEqual([])

  tap('我已阅读并同意')
  answers[path] = new Error('系统繁忙')
  tap('一键开通')
  await says('系统繁忙')
  // Without a result the sheet stays.
  answers[path] = []
  tap('一键开通')
  await says('开通成功')
  // The reply is now an object around an empty list, not a bare list as before. `openJuhePopup`
  // therefore returns it, the sheet ends, and no failures means success. The answer is `false`
  // because 1 of 2 companies was requested.
  answers[path] = { data: [] }
  tap('一键开通')
  await expect(areAllOpened).resolves.toBe(false)
  expect(sent(path).at(-1)).toEqual({ shop_id: 302, tag: 'uupt', agree_juhe_protocol: 1 })
  // `reload` runs after every request, whether it succeeded or not.
  expect(reload).toHaveBeenCalledTimes(3)
  await shows('UU跑腿聚合送开通成功')
  const steps = counted.mock.calls.map(([, { action }]) =>
    String(action).replace('logistic__open_all_juhe__', ''),
  )
  // Three requests went out, the first of them refused. The two taps before the agreement leave no
  // step, since both checks throw ahead of the 'click' report.
  expect(steps).toEqual(['click', 'field', 'click', 'success', 'click', 'success'])

  endPopups()
  // Nobody ticks the agreement in this sheet: `other` sends at once because the tick made through
  // `juhe` still counts.
  const opened = other.juheDialog({ shop_id: 302, logistic: dada })
  await shows('如何充值')
  tap('确认开通')
  await expect(opened).resolves.toBeUndefined()
  expect(sent('/logistic/juhe/')).toEqual([{ shop_id: 302, channel: 'dada', agree_juhe_protocol: 1 }])
})

test('nothing to open is said; what the service proposes is left without a step back', async () => {
  await juhe.getJuheList(302)
  await says('暂无可开通的聚合送')
  await expect(juhe.checkOpenJuhe()).resolves.toBeUndefined()
  answers['/logistic/checkOpenJuhe/'] = { logistic: [dada] }
  // Declining resolves the sheet with nothing, after which `checkOpenJuhe` throws 'close' to stop
  // its caller.
  const nothingLeft = juhe.checkOpenJuhe()
  await shows('达达秒送')
  tap('不需要')
  await expect(nothingLeft).rejects.toBe('close')
})
