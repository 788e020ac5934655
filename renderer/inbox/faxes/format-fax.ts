import { FaxDirection, FaxStatus } from '@/core/formats/call-records'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import type { FaxRecord } from '@/core/service/faxes'
import { appI18n } from '@/core/texts/app-i18n'
import { formatTimeOfDay } from '@/core/texts/moments'

/** Returns the number of the remote party, or an empty string if it was withheld. */
export function getFaxNumber(fax: FaxRecord): string {
  const remoteParty = fax.direction === FaxDirection.Inbound ? fax.from_phone_number : fax.to_phone_number
  return formatPhoneNumber(remoteParty?.phone_number)
}

/** Returns the number of the remote party, or "Unknown Number". */
export function getFaxNumberOrPlaceholder(fax: FaxRecord): string {
  return getFaxNumber(fax) || appI18n.t('calls.detail.unknownNumber')
}

export function getFaxStatusText({ direction, status }: FaxRecord): string {
  if (status === FaxStatus.Failed) return appI18n.t('faxViewList.status.failed')
  if (direction === FaxDirection.Inbound) return appI18n.t('faxViewList.status.received')
  return appI18n.t(status === FaxStatus.Pending ? 'faxViewList.status.pending' : 'faxViewList.status.sent')
}

/**
 * Returns for example "Received on Tue Mar 3 2026 at 4:30 PM To". The name of the virtual fax machine follows it on
 * the screen. Without a machine, the last word is omitted.
 */
export function formatFaxStatusBeforeMachineName({
  direction,
  status,
  created_at,
  sent_at,
  extension,
}: FaxRecord): string {
  const isPending = status === FaxStatus.Pending
  const isInbound = direction === FaxDirection.Inbound
  const timestamp = (!isPending && sent_at) || created_at
  const statusPrefix = appI18n.t(
    isPending ? 'faxPage.status.queued' : isInbound ? 'faxPage.status.received' : 'faxPage.status.sent',
  )
  const directionText = extension?.name
    ? appI18n.t(isInbound ? 'faxPage.direction.to' : 'faxPage.direction.from')
    : ''
  if (!timestamp) return `${statusPrefix} ${directionText}`
  return appI18n.t('faxPage.detailsHeader.status', {
    statusPrefix,
    statusDate: new Date(timestamp).toDateString(),
    statusTime: formatTimeOfDay(timestamp),
    directionText,
  })
}
