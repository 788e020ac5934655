// The follow-up of a missed call: its status, the assigned user and the time of the last change.
import { useMutation } from '@tanstack/react-query'
import { updateRecordInCachedLists } from '@/core/cache/paged-list'
import { is4xxError } from '@/core/http/create-once'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { useDebouncedCallback } from '@/core/page/debounce'
import type { MissedCallRecord } from '@/core/service/calls'
import { getApiFamilies } from '@/core/session/use-api'
import { getMissedCallListsKeyPrefix } from './missed-call-list'

/** Margin around the start of a call, since the service may exclude the exact limits of a time range. */
const TIME_RANGE_MARGIN_MS = 1_000

/** Delay after which an assigned call is fetched again, since another user may have assigned it at the same moment. */
const RECHECK_MS = 2_000

/** The statuses in the order of the menu. `text` is a translation key. */
export const FOLLOW_UP_STATUSES = [
  { value: 'open', text: 'missedCalls.followUpStatus.open', colorPalette: 'gray' },
  {
    value: 'returned_callback',
    text: 'missedCalls.followUpStatus.returnedCallBack',
    colorPalette: 'green',
  },
  { value: 'returned_sms', text: 'missedCalls.followUpStatus.returnedSMS', colorPalette: 'blue' },
  { value: 'returned_voicemail', text: 'missedCalls.followUpStatus.returnedVoicemail', colorPalette: 'blue' },
  { value: 'returned_email', text: 'missedCalls.followUpStatus.returnedEmail', colorPalette: 'blue' },
  {
    value: 'returned_no_answer',
    text: 'missedCalls.followUpStatus.returnedNoAnswer',
    colorPalette: 'orange',
  },
  {
    value: 'no_follow_up_required',
    text: 'missedCalls.followUpStatus.noFollowUpRequired',
    colorPalette: 'cyan',
  },
] as const
export type FollowUpStatus = (typeof FOLLOW_UP_STATUSES)[number]['value']

interface FollowUp {
  status: FollowUpStatus
  /** The assigned user. A call without one counts as open. */
  userId: number | null
  changedAt: string | null
}

function readFollowUp(call: MissedCallRecord): FollowUp {
  const tracking = call.missed_call_tracking
  return {
    status: parseStatus(tracking?.follow_up_status ?? call.missed_call_return_status),
    userId: tracking?.follow_up_user ?? null,
    changedAt: tracking?.follow_up_time_utc ?? null,
  }
}

function parseStatus(text: string | null | undefined): FollowUpStatus {
  const normalized = text?.trim().toLowerCase()
  if (normalized === 'returned_call_back') return 'returned_callback'
  return FOLLOW_UP_STATUSES.find(({ value }) => value === normalized)?.value ?? 'open'
}

type Change = Partial<Pick<FollowUp, 'status' | 'userId'>>

/** Applies a change. A call without an assigned user becomes open. */
function applyChange(current: FollowUp, change: Change, changedAt: string | null): FollowUp {
  const changed = { ...current, ...change, changedAt }
  return changed.userId === null ? { ...changed, status: 'open' } : changed
}

/** Returns whether a user other than `userId` was assigned after the list had shown `previous`. */
function isAssignedToColleague(current: FollowUp, previous: FollowUp, userId: number | null): boolean {
  return current.userId !== null && current.userId !== previous.userId && current.userId !== userId
}

/** Fetches the current version of a call. Returns undefined if the service doesn't list it. */
async function fetchLatest(pbxId: number, call: MissedCallRecord): Promise<MissedCallRecord | undefined> {
  const startedAt = Date.parse(call.started_at)
  if (Number.isNaN(startedAt)) return undefined
  // Throws if the request fails, since saving the older values of the list could undo a colleague's change.
  const { results } = unwrapResponse(
    await getApiFamilies().calls.getMissedCalls({
      pbx_ids: pbxId,
      started_after: new Date(startedAt - TIME_RANGE_MARGIN_MS),
      started_before: new Date(startedAt + TIME_RANGE_MARGIN_MS),
    }),
  )
  return results.find(({ id }) => id === call.id)
}

/**
 * Returns the follow-up of a call, and a function that changes it. A change is shown before the service responds, and
 * reverted if the service rejects it. The changes of one call are sent one after the other, so that the last one wins.
 */
export function useMissedCallFollowUp(pbxId: number, call: MissedCallRecord) {
  const scope = { id: `follow-up of call ${call.id}` }
  const updateCachedCall = (changed: MissedCallRecord) =>
    void updateRecordInCachedLists(getMissedCallListsKeyPrefix(pbxId), call.id, changed)
  // Mutations with the same scope run one after the other, so this response can't replace a later change.
  const { mutate: recheck } = useMutation({
    scope,
    // If the request fails, the next refetch of the list shows the assigned user.
    mutationFn: () => fetchLatest(pbxId, call).catch(() => undefined),
    onSuccess: latest => latest && updateCachedCall(latest),
  })
  const recheckSoon = useDebouncedCallback(recheck, RECHECK_MS)
  const { mutate, variables, isPending } = useMutation({
    scope,
    mutationFn: async ({
      change,
      previous,
      optimistic,
    }: {
      change: Change
      previous: FollowUp
      optimistic: FollowUp
    }) => {
      // The service stores status and assignee together. The value that the user doesn't change must be the current
      // one, which a colleague may have changed.
      const latest = (await fetchLatest(pbxId, call)) ?? call
      const current = readFollowUp(latest)
      if (change.userId !== undefined && isAssignedToColleague(current, previous, change.userId))
        return latest
      const next = applyChange(
        { ...current, userId: current.userId ?? optimistic.userId },
        change,
        optimistic.changedAt,
      )
      const tracking = toTracking(next)
      const { updateMissedCall } = getApiFamilies().calls
      const response = await updateMissedCall({ call_id: call.id, pbx: pbxId, ...tracking })
      if (response.ok) return { ...latest, missed_call_tracking: tracking }
      const stored = is4xxError(response) ? undefined : await fetchLatest(pbxId, call)
      const { status, userId } = stored ? readFollowUp(stored) : current
      if (!stored || status !== next.status || userId !== next.userId) throw response
      return stored
    },
    onSuccess: (changed, { change }) => {
      updateCachedCall(changed)
      if (change.userId) recheckSoon()
    },
  })
  const followUp = isPending ? variables.optimistic : readFollowUp(call)
  const change = (next: Change) =>
    mutate({
      change: next,
      previous: followUp,
      optimistic: applyChange(followUp, next, new Date().toISOString()),
    })
  return { followUp, change }
}

function toTracking({ status, userId, changedAt }: FollowUp) {
  return { follow_up_status: status, follow_up_user: userId, follow_up_time_utc: changedAt }
}
