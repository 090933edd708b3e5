/*
 * Checks the conversation list against the demo service through lost networks, missed pushes,
 * paging, read receipts and a change of account. `openList` mounts the composable in a small app
 * and loads the first page, while `chats` reads what the service holds, so most tests compare the
 * two sides. A customer's message reaches the service through `customerWrites`; `write` also
 * passes it to the message centre as a push. Faults pushed into the world make chosen requests
 * fail, and `merchant` decides whose chats are compared.
 */
import { createApp } from 'vue'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { getMsg } from '@/components/message/data/msgCenter'
import type { ConversationFilter } from '@/components/message/data/UserModel'
import { useConversations } from '@/components/message/list/useConversations'
import { setMsgTop } from '@/components/message/setMsgTop'
import type { ChatMessage } from '@/types/im'
import { dialogs } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { toast } from '@/utils/toast'
import { isByCustomer, isSystem } from './chatRecords'
import { memory, signInToChats, startChats } from './chatTesting'
import { chatsOf, customerWrites, type Writing } from './chats'
import { loseAnswer } from './testing'
import type { Merchant, World } from './world'

let world: World
let merchant: Merchant

/** A conversation list on screen whose first page has been loaded. */
async function openList(filter: Partial<ConversationFilter> = {}) {
  const routes = ['', 'messageIm'].map((name) => ({ path: `/${name}`, name, component: {} }))
  const history = createMemoryHistory()
  history.replace('/')
  const router = createRouter({ history, routes })
  // Filled during `mount`, which runs `setup` synchronously; the composable has to be called there
  // to find the router and its component.
  let list!: ReturnType<typeof useConversations>
  const app = createApp({
    setup() {
      list = useConversations(() => ({ msgType: 'im', flag: 'all', ...filter }))
      return () => null
    },
  })
  app.use(router).mount(document.createElement('div'))
  // Several lists of one test stay mounted side by side until the test ends, as two starts of the
  // client would.
  onTestFinished(() => app.unmount())
  await list.restart()
  const ids = () => list.rows.value.map(({ id }) => id)

  /** Returns the ids of all chats that were seen on the way. The limit ends the test if the list never does. */
  async function scrollDown() {
    // Ids are gathered after each page and not just at the end, because a row may leave the list
    // on the way, such as one that no longer counts as unread.
    const seen = new Set(ids())
    for (let pages = 0; !list.isEnded.value; pages++) {
      expect(pages).toBeLessThan(10)
      await list.next()
      for (const id of ids()) seen.add(id)
    }
    return [...seen]
  }
  return { ...list, router, ids, scrollDown }
}

const chats = () => chatsOf(merchant).filter((chat) => !isSystem(chat))
const lastOf = (id: number) =>
  chats()
    .find(({ about }) => about.user_id === id)!
    .messages.at(-1)!
const receive = async (data: ChatMessage) => (await getMsg()).receive({ type: 'msg', data })
/** A customer writes, and the phone gets the push. */
const write = async (writing?: Writing) => {
  // The service has to know the message before the push arrives. A test that calls
  // `customerWrites` without this helper plays a message whose push the list has not been given.
  const message = customerWrites(merchant, writing)
  await receive(message)
  return message
}
/**
 * Without `times` the fault stays until the world's faults are emptied; those with `times: 1` hit
 * a single request.
 */
const offline = () => world.faults.push({ path: '/demo/', lost: true })

beforeEach(async () => {
  world = await startChats()
  merchant = world.merchants[0]!
  toast.value = undefined
})
test('what was listed once is there at the next start, also without a network', async () => {
  const first = await openList()
  expect(first.ids()).toHaveLength(20)
  // Rows come before their last messages. Going offline earlier could leave rows without `msg`,
  // and the second list would have nothing complete to match.
  await vi.waitFor(() => expect(first.rows.value.every(({ msg }) => msg)).toBe(true))
  offline()
  const next = await openList()
  expect(next.rows.value).toEqual(first.rows.value)
  expect([next.isEmpty.value, next.isFailed.value]).toEqual([false, false])
})

test('without a network a new phone does not say that nobody has written', async () => {
  offline()
  const { isEmpty, isFailed, reload } = await openList()
  expect([isEmpty.value, isFailed.value]).toEqual([false, true])
  world.faults.length = 0
  await reload()
  expect(isFailed.value).toBe(false)
})

test('whoever wrote while the phone slept stands first once it is back, also in an old chat', async () => {
  const { rows, ids } = await openList()
  // Somebody beyond the first page, so his row cannot merely be updated: it has to be brought into
  // the list.
  const old = chats().find(({ about }) => !ids().includes(about.user_id))!.about.user_id
  for (const content of ['在吗', '还没到']) customerWrites(merchant, { userId: old, content })
  eventBus.$emit('appResume')
  await vi.waitFor(() => {
    const row = rows.value.find(({ id }) => id === old)
    expect(row).toMatchObject({ last_msg_content: '还没到', msg: { id: lastOf(old).id } })
  })
  expect(rows.value.filter(({ is_top }) => !is_top)[0]!.id).toBe(old)
})

test('a message changes its card in place; somebody new stands behind the pinned ones', async () => {
  const { rows, ids } = await openList()
  const before = ids()
  await write({ userId: before[5], content: '好的' })
  expect(ids()).toEqual(before)
  expect(rows.value[5]).toMatchObject({ last_msg_content: '好的', msg: { read_status: 0 } })

  const { user_id } = await write()
  // With two pinned rows, say, the newcomer belongs at index 2. The last check of this test makes
  // sure that something is pinned at all, as index 0 would prove nothing about the order.
  const pinned = rows.value.filter(({ is_top }) => is_top).length
  await vi.waitFor(() => expect(ids()[pinned]).toBe(user_id))
  expect(pinned).toBeGreaterThan(0)
})

// In the first case the service carries out the pinning and the answer gets lost, so the call must
// still resolve; in the second the request itself is lost, so it must reject.
test.each([
  ['has done it, but the answer is lost', () => loseAnswer('/im/setTop/'), true],
  ['has never heard of it', () => world.faults.push({ path: '/im/setTop/', lost: true, times: 1 }), false],
])('a chat is shown as pinned or not as the service has it, which %s', async (_case, disturb, isTop) => {
  const { rows } = await openList()
  const { id } = rows.value.at(-1)!
  disturb()
  const pinned = await setMsgTop(id, 1).then(
    () => true,
    () => false,
  )
  expect(pinned).toBe(isTop)
  await vi.waitFor(() => expect(!!rows.value.find((row) => row.id === id)?.is_top).toBe(isTop))
})

test('all pages together have everybody once, whoever writes meanwhile', async () => {
  while (chats().length < 50) customerWrites(merchant)
  const { ids, scrollDown } = await openList()
  // This moves a chat from a later page to the front and shifts those in between. Paging by plain
  // position would then repeat a row, which the comparison of whole sorted lists shows just as it
  // shows a gap.
  await write({ userId: chats().find(({ about }) => !ids().includes(about.user_id))!.about.user_id })
  await scrollDown()
  const all = chats().map(({ about }) => about.user_id)
  expect(ids().toSorted((a, b) => a - b)).toEqual(all.toSorted((a, b) => a - b))
})

test('a chat that was opened counts as read once the service knows; of those unread none is passed over', async () => {
  while (chats().length < 60) customerWrites(merchant)
  const { rows, open, scrollDown, router } = await openList({ flag: 'unread' })
  // Taken before any chat is opened, as the second one is about to stop being unread. It still
  // belongs to the expected ids, because `scrollDown` starts from the rows on show.
  const unread = chats()
    .filter(({ messages }) => isByCustomer(messages.at(-1)!) && !messages.at(-1)!.read_status)
    .map(({ about }) => about.user_id)
  await vi.waitFor(() => expect(rows.value.every(({ msg }) => msg)).toBe(true))
  const [first, second] = rows.value
  // The first request to mark a chat as read is refused. Waiting for the route before opening the
  // second chat keeps the two apart, so that the refusal falls to the first, which must stay
  // unread.
  world.faults.push({ path: '/im/readMsg/', errno: 0, times: 1 })
  open(first!)
  await vi.waitFor(() => expect(router.currentRoute.value.query.user_id).toBe(String(first!.id)))
  open(second!)
  await vi.waitFor(() => expect(second!.msg!.read_status).toBe(1))
  expect(first!.msg!.read_status).toBe(0)
  expect((await scrollDown()).toSorted()).toEqual(unread.toSorted())
})

test('a chat that was read elsewhere counts as read, unless more has come meanwhile', async () => {
  const { rows } = await openList()
  const row = rows.value[5]!
  const { id } = await write({ userId: row.id })
  const im = await getMsg()
  await im.readMsg({ ...row, user_id: row.id, user_source_id: row.msg!.user_source_id })
  expect(row.msg!.read_status).toBe(1)
  const next = await write({ userId: row.id })
  // The event names the earlier message while a newer one has come, so the row has to stay unread.
  eventBus.$emit('conversationRead', row.id, id)
  expect(row.msg!.read_status).toBe(0)

  // The staff have read it on another phone.
  const isRead = async () => [row.msg!.read_status, Number((await im.getUser(row.id))!.read_status)]
  const receipt = (id: number) => im.receive({ type: 'read_msg', data: { id, user_id: row.id } })
  await receipt(id)
  expect(await isRead()).toEqual([0, 0])
  await receipt(next.id)
  expect(await isRead()).toEqual([1, 1])
})

test('everything counts as read after a question, unless the service refuses', async () => {
  const { rows, readAll, restart, isEmpty } = await openList({ flag: 'unread' })
  const count = rows.value.length
  // `readAll` is not awaited at once, because it settles only after its dialog is answered; the
  // last button is the one that agrees.
  const confirm = async () => {
    const done = readAll()
    dialogs.at(-1)!.buttons.at(-1)!.tap()
    await done
  }
  world.faults.push({ path: '/im/clearMsg/', errno: 0, message: '暂时不能操作', times: 1 })
  await confirm()
  await restart()
  expect([toast.value?.text, rows.value.length]).toEqual(['暂时不能操作', count])
  await confirm()
  expect(isEmpty.value).toBe(true)
  await write()
  expect([rows.value.length, isEmpty.value]).toEqual([1, false])
})

test('filters find what they say', async () => {
  const [shop] = chats().map(({ about }) => Number(about.channel_id))
  const of = async (filter: Partial<ConversationFilter>) => {
    const list = await openList(filter)
    await list.scrollDown()
    return list.rows.value
  }
  const here = await of({ channelIds: [String(shop)] })
  expect(here).toHaveLength(chats().filter(({ about }) => about.channel_id === shop).length)
  const notices = await of({ msgType: 'system' })
  expect(notices).toHaveLength(chatsOf(merchant).filter(isSystem).length)
  const unanswered = await of({ flag: 'unreply' })
  // Chats that wait for a reply but are not unread: a customer's last message with `read_status` 1
  // and no reply counts, the same message with 0 does not.
  const waits = chats().filter(
    ({ is_reply, messages: all }) => !is_reply && (!isByCustomer(all.at(-1)!) || all.at(-1)!.read_status),
  )
  expect(unanswered.map(({ id }) => id).toSorted()).toEqual(
    waits.map(({ about }) => about.user_id).toSorted(),
  )
})

test('without a database the service lists everything, also what was missed', async () => {
  const open = vi.spyOn(memory, 'open').mockRejectedValue(new Error('held by another tab'))
  onTestFinished(() => open.mockRestore())
  // Signs in again after the spy is set, so that this start meets the database that cannot be
  // opened. The list then holds all chats at once instead of a first page of 20.
  await signInToChats('demo')
  const { ids } = await openList()
  expect(ids()).toHaveLength(chats().length)
  const { user_id } = customerWrites(merchant)
  eventBus.$emit('appResume')
  await vi.waitFor(() => expect(ids()).toContain(user_id))

  offline()
  const { isEmpty, isFailed } = await openList()
  expect([isEmpty.value, isFailed.value]).toEqual([false, true])
})

test('another account on the phone sees its own chats only', async () => {
  // Opened for the first account so that its chats have been listed on this phone before the
  // second one signs in.
  await openList()
  merchant = world.merchants[1]!
  await signInToChats('demo2')
  const { ids } = await openList()
  expect(ids().toSorted()).toEqual(
    chats()
      .map(({ about }) => about.user_id)
      .toSorted(),
  )
})
