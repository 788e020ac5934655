// The query for the transcribed calls of a PBX, and the texts of their list.
import { createInfiniteListQuery } from '@/core/cache/paged-list'
import { createPollingInterval } from '@/core/cache/query-client'
import { CallDirection } from '@/core/formats/call-records'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { CallParty, CallRecord } from '@/core/service/calls'
import type { Extension } from '@/core/service/extensions'
import { getApiFamilies } from '@/core/session/use-api'
import { appI18n } from '@/core/texts/app-i18n'
import { addMissingPbxToCall, getCallListsKeyPrefix } from '../call-query'

const MAX_CALLS = 250
const POLL_INTERVAL_MS = 5 * 60_000
/** The caller id that the telephone network sends for an unknown caller. */
const UNKNOWN_CALLER_ID = 'Unavailable'

/** Creates the query for the newest transcribed calls. Older ones are not loaded. */
export function infiniteTranscribedCallsQuery(pbxId: number) {
  return {
    ...createInfiniteListQuery({
      queryKey: [...getCallListsKeyPrefix(pbxId), 'transcribed'],
      fetchPage: async (_offset, signal) => {
        const { calls } = getApiFamilies()
        const page = unwrapResponse(await calls.getTranscribedCallList(pbxId, MAX_CALLS, { signal }))
        return { ...page, next: null, results: page.results.map(call => addMissingPbxToCall(call, pbxId)) }
      },
    }),
    refetchInterval: createPollingInterval(POLL_INTERVAL_MS),
  }
}

interface TranscribedCallPartyTexts {
  title: string
  /** For example "Inbound to". The colleague's name follows it. */
  direction: string
  colleague: string
}

/** Returns the names of both parties of a call, and its direction. The names of extensions come from `lines`. */
export function getTranscribedCallPartyTexts(
  { direction, from, to }: CallRecord,
  lines: readonly Extension[],
): TranscribedCallPartyTexts {
  const isInbound = direction === CallDirection.Inbound
  return {
    title: formatParty(isInbound ? from : to, lines),
    direction: direction ? appI18n.t(`callAnalytics.parties.${direction}`) : '',
    colleague: formatParty(isInbound ? to : from, lines),
  }
}

function formatParty(party: CallParty | null, lines: readonly Extension[]): string {
  const { extension, phone_number, formatted, location, caller_id } = party ?? {}
  const line = extension && lines.find(({ number }) => number === extension.number)
  const callerId = line?.name || phone_number?.name?.trim() || caller_id
  const name =
    (callerId !== UNKNOWN_CALLER_ID && callerId) ||
    extension?.number ||
    formatPhoneNumber(phone_number?.number ?? formatted) ||
    location?.name ||
    appI18n.t('calls.detail.unknownSource')
  return name.charAt(0).toUpperCase() + name.slice(1)
}
