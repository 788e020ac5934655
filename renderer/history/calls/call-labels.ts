import { CallDirection } from '@/core/formats/call-records'
import { formatPartyNumber, formatPhoneNumber } from '@/core/formats/phone-numbers'
import { type CallParty, type CallRecord, CallStatus } from '@/core/service/calls'
import { appI18n } from '@/core/texts/app-i18n'
import type { CallTarget } from '@/ui/dialog/call-target'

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

export function getCallDirectionText(direction: CallDirection): string {
  switch (direction) {
    case CallDirection.Inbound:
      return appI18n.t('callDetailData.direction.inbound')
    case CallDirection.Outbound:
      return appI18n.t('callDetailData.direction.outbound')
    default:
      return appI18n.t('callDetailData.direction.internal')
  }
}

/** Some responses contain the id only in the record of the transcript. */
export function getTranscriptId(call: CallRecord): number | undefined {
  return call.transcript_id ?? call.transcript?.id ?? undefined
}

interface CallPartyCard {
  /** Whether no name is known for the number. */
  isUnknown: boolean
  title: string
  subtitle: string
  number: string
  isExtension: boolean
  /** Undefined if it is unknown, or already shown as the title. */
  location: string | undefined
  /** The callee for a new call to a colleague. Undefined for other parties. */
  callee: CallTarget | undefined
}

/** Returns the texts for one party of a call. The party may be null if the caller has withheld the number. */
export function getCallPartyCard(party: CallParty | null): CallPartyCard {
  const { user, extension, phone_number, caller_id, cnam_location, location: partyLocation } = party ?? {}
  const name = user?.name || extension?.name || caller_id || phone_number?.name || cnam_location
  const title = name || appI18n.t('calls.detail.unknownNumber')
  const number = extension ? formatPhoneNumber(extension.number) : formatPartyNumber(party ?? {})
  const location = cnam_location || partyLocation?.name || undefined
  const dialedNumber = extension?.number ?? phone_number?.number
  return {
    isUnknown: !name,
    title,
    subtitle: extension?.name || number,
    number,
    isExtension: Boolean(extension?.number),
    location: location === title ? undefined : location,
    callee: user && dialedNumber ? { contact: user, contactNumber: { number: dialedNumber } } : undefined,
  }
}
