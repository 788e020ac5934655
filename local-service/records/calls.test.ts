import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import type { CallRecord } from '@/core/service/calls'
import type { Page } from '../../renderer/core/service/pagination'
import { establishTestCall, startPbxForEachTest } from '../pbx/test-phone'
import { sendRequestAs } from '../send-request-as'
import { type LocalService, startLocalService } from '../service'
import calls from './calls'

const list = (service: LocalService, query: string, username = 'anna'): Promise<Page<CallRecord>> =>
  sendRequestAs(service, username, 'GET', `/calls/?pbx_ids=7&types=standard&${query}`)

const daysAgo = (days: number) => new Date(Date.now() - days * 24 * 60 * 60 * 1000).toISOString()
const getPartyNames = ({ from, to }: CallRecord) =>
  [from, to].map(party => party.user?.name ?? party.caller_id)

describe('the calls of 90 days', () => {
  let service: LocalService
  beforeAll(async () => {
    service = await startLocalService()
  })
  afterAll(() => service.stop())

  it.each<[query: string, isMeant: (call: CallRecord) => boolean]>([
    ['directions=outbound,internal', ({ direction }) => direction !== 'inbound'],
    ['statuses=busy', ({ status }) => status === 'busy'],
    ['statuses=failed,canceled', ({ status }) => ['failed', 'canceled'].includes(status)],
    ['statuses=in-progress', ({ ended_at }) => ended_at === null],
    ['is_missed=true&has_voicemail=true', call => call.is_missed && Boolean(call.voicemail_id)],
    ['is_missed=false', call => !call.is_missed],
    ['has_transcript=true', ({ transcription_status }) => transcription_status === 'COMPLETED'],
    ['related_user_ids=2,3', ({ from, to }) => [from, to].some(({ user }) => [2, 3].includes(user?.id ?? 0))],
    ['voip_profile_ids=1', ({ to }) => to.voip_profile?.subject_type === 'bot'],
    ['is_externally_transferred=true', ({ first_answered_at }) => Boolean(first_answered_at)],
    [
      'customer_overall_sentiment_score=negative',
      ({ call_sentiment }) => (call_sentiment?.customer_overall_score ?? 0) <= -1,
    ],
    ['office_overall_sentiment_score=positive,neutral', ({ transcript_id }) => Boolean(transcript_id)],
    [
      'duration_in_seconds_gte=60&duration_in_seconds_lt=300',
      call => call.duration_in_seconds >= 60 && call.duration_in_seconds < 300,
    ],
    ['search=%26%20sons', call => getPartyNames(call).some(name => name?.endsWith(' & Sons'))],
    [
      `started_after=${daysAgo(3)}&started_before=${daysAgo(2)}`,
      call => call.started_at >= daysAgo(3) && call.started_at <= daysAgo(2),
    ],
  ])('are filtered by %s', async (query, isExpected) => {
    const { results, count } = await list(service, `${query}&limit=1000`)
    expect(count).toBeGreaterThan(0)
    expect(count).toBeLessThan(20_000)
    expect(results.filter(call => !isExpected(call))).toEqual([])
  })

  it('are 20,000, the newest first, and only visible to users of the PBX', async () => {
    const { results, count } = await list(service, 'ordering=-started_at&limit=25')
    expect(count).toBe(20_000)
    expect(results.map(call => call.started_at)).toEqual(
      results
        .map(call => call.started_at)
        .toSorted()
        .toReversed(),
    )
    expect((await list(service, '', 'lucia')).count).toBe(0)
    expect(await sendRequestAs(service, 'otto', 'GET', `/calls/${results[0]?.id}/`)).toBe(404)
    const [longest] = (await list(service, 'ordering=-duration_in_seconds&limit=1')).results
    expect(longest?.duration_in_seconds).toBeGreaterThan(7200)
  })
})

describe('new calls of the PBX', () => {
  const { getService, register } = startPbxForEachTest()
  const getNewest = async () => (await list(getService(), 'ordering=-started_at&limit=1')).results[0]

  it('are added while active, and updated when they end or are missed', async () => {
    const [anna, jose] = await Promise.all([register('anna', 500), register('jose', 800)])
    const [session] = await establishTestCall(anna, '1002', jose)
    const running = await getNewest()
    expect(running).toMatchObject({ direction: 'internal', status: 'in-progress', ended_at: null })
    expect(running && getPartyNames(running)).toEqual(['Anna Peeters', 'José Núñez'])
    await session.bye()
    await expect.poll(getNewest).toMatchObject({ id: running?.id, status: 'completed', is_missed: false })

    const jane = getService().pbx.getExternalPhone('+12025550199', 'Jane Roe')
    const answer = jane.call('anna')
    await expect.poll(() => anna.invitations.length).toBe(1)
    jane.hangUp()
    await answer
    expect(await getNewest()).toMatchObject({ direction: 'inbound', status: 'completed', is_missed: true })
    getService().get(calls).miss({ from: '+12025550177', name: 'Omar Haddad' })
    expect((await getNewest())?.from.caller_id).toBe('Omar Haddad')
  })
})
