// The calls of a PBX that can be read, and what their list says of them.
import { pagedList } from '@/core/cache/paged-list'
import { pollEvery } from '@/core/cache/query-client'
import { CallDirection } from '@/core/formats/call-records'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { CallParty, CallRecord } from '@/core/service/calls'
import type { Extension } from '@/core/service/extensions'
import { getApiFamilies } from '@/core/session/use-api'
import { appI18n } from '@/core/texts/app-i18n'
import { completePbx, keyOfCallLists } from '../call-query'

const MOST_CALLS = 250
const ASK_EVERY_MS = 5 * 60_000
/** What the telephone network says of a caller whom it doesn't name. */
const NAMELESS = 'Unavailable'

/** The newest ones: nobody scrolls further back. */
export function transcribedCallsQuery(pbxId: number) {
  return {
    ...pagedList({
      queryKey: [...keyOfCallLists(pbxId), 'transcribed'],
      fetchPage: async (_offset, signal) => {
        const { calls } = getApiFamilies()
        const page = unwrapResponse(await calls.getTranscribedCallList(pbxId, MOST_CALLS, { signal }))
        return { ...page, results: page.results.map(call => completePbx(call, pbxId)) }
      },
    }),
    refetchInterval: pollEvery(ASK_EVERY_MS),
  }
}

interface CallWords {
  title: string
  /** "Inbound to": the colleague's name follows. */
  direction: string
  colleague: string
}

/** Lines go by the names that they have on the PBX. */
export function describeCall({ direction, from, to }: CallRecord, lines: readonly Extension[]): CallWords {
  const isInbound = direction === CallDirection.Inbound
  return {
    title: nameParty(isInbound ? from : to, lines),
    direction: direction ? appI18n.t(`callAnalytics.parties.${direction}`) : '',
    colleague: nameParty(isInbound ? to : from, lines),
  }
}

function nameParty(party: CallParty | null, lines: readonly Extension[]): string {
  const { extension, phone_number, formatted, location, caller_id } = party ?? {}
  const line = extension && lines.find(({ number }) => number === extension.number)
  const callerId = line?.name || phone_number?.name?.trim() || caller_id
  const name =
    (callerId !== NAMELESS && callerId) ||
    extension?.number ||
    formatPhoneNumber(phone_number?.number ?? formatted) ||
    location?.name ||
    appI18n.t('calls.detail.unknownSource')
  return name.charAt(0).toUpperCase() + name.slice(1)
}
