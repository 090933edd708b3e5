/*
 * Checks how courier answers become entries with numeric prices and one usual choice. Each mocked
 * answer serves a single request, so it must be queued before the `agentGroups` call that reads
 * it.
 */
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { agentGroups, createOffer } from './offers'
import { columnStyle, rowStyle } from './style'

test('an intermediary’s prices may come as text', async () => {
  const call = vi.spyOn($api, 'call')
  const answer = (data: unknown) => call.mockResolvedValueOnce({ data } as never)
  answer([
    { logistic: 'dada', amount: '8.5' },
    { logistic: 'uupt', check: '1' },
  ])
  expect((await agentGroups('42', rowStyle))[0]!.items).toMatchObject([
    { tag: 'dada', amount: 8.5, is_checked: false },
    { tag: 'uupt', amount: 0, is_checked: true },
  ])
  answer([{ name: '', value: 'normal', items: [{ tag: 'dada', amount: '8.5' }] }])
  expect((await agentGroups('42', columnStyle))[0]!.items).toMatchObject([{ amount: 8.5 }])
})

test.each([undefined, '', {}])('a group without providers may come with %j for them', (items) => {
  const offer = createOffer('42', columnStyle)
  // Without `agent_delivery` nothing has to be loaded first, so the groups can be read in the next
  // statement without awaiting.
  void offer.open({ logistic: [{ name: '专人直送', value: 'direct', items }] } as never)
  expect(offer.providers.groups.value).toMatchObject([{ name: '专人直送', items: [] }])
})
