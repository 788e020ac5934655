// What the screens say of a call and of both its sides.
import { CallDirection } from '@/core/formats/call-records'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { type CallParty, type CallRecord, CallStatus } from '@/core/service/calls'
import { appI18n } from '@/core/texts/app-i18n'
import type { Callee } from '@/ui/dialog/modal-state'

interface CallOutcome {
  text: string
  kind: 'running' | 'success' | 'failure'
}

export function getCallOutcome({ status, is_missed }: CallRecord): CallOutcome {
  switch (status) {
    case CallStatus.InProgress:
      return { text: appI18n.t('callDetailData.inProgress'), kind: 'running' }
    case CallStatus.Completed:
      return is_missed
        ? { text: appI18n.t('callDetailData.missed'), kind: 'failure' }
        : { text: appI18n.t('callDetailData.answered'), kind: 'success' }
    default:
      return { text: appI18n.t('callDetailData.failed'), kind: 'failure' }
  }
}

export function getDirectionText(direction: CallDirection): string {
  switch (direction) {
    case CallDirection.Inbound:
      return appI18n.t('callDetailData.direction.inbound')
    case CallDirection.Outbound:
      return appI18n.t('callDetailData.direction.outbound')
    default:
      return appI18n.t('callDetailData.direction.internal')
  }
}

/** Some answers name the transcript only within its record. */
export function getTranscriptId(call: CallRecord): number | undefined {
  return call.transcript_id ?? call.transcript?.id ?? undefined
}

interface CallPartyCard {
  /** Nobody is known to have the number. */
  isUnknown: boolean
  title: string
  subtitle: string
  number: string
  isExtension: boolean
  /** Absent where the title says it already. */
  location: string | undefined
  /** For a colleague: whom the new call goes to. */
  callee: Callee | undefined
}

/** Who is on one side of a call. Of somebody who withholds their number there may be nothing at all. */
export function getCallPartyCard(party: CallParty | null): CallPartyCard {
  const { user, extension, phone_number, caller_id, cnam_location, formatted, location: place } = party ?? {}
  const name = user?.name || extension?.name || caller_id || phone_number?.name || cnam_location
  const title = name || appI18n.t('calls.detail.unknownNumber')
  const number = extension
    ? formatPhoneNumber(extension.number)
    : formatted || formatPhoneNumber(phone_number?.number)
  const location = cnam_location || place?.name || undefined
  const dialled = extension?.number ?? phone_number?.number
  return {
    isUnknown: !name,
    title,
    subtitle: extension?.name || number,
    number,
    isExtension: Boolean(extension?.number),
    location: location === title ? undefined : location,
    callee: user && dialled ? { contact: user, contactNumber: { number: dialled } } : undefined,
  }
}
