// The numbers that a message group can have, and their labels.
import { queryOptions } from '@tanstack/react-query'
import { formatPhoneNumberLocal } from '@/core/formats/phone-numbers'
import { ApiEnvironment, getApiEnvironment } from '@/core/platform/environment'
import { allPhoneNumbersQuery } from '@/core/records/phone-numbers'
import type { MessageGroupPhoneNumber } from '@/core/service/messaging'
import type { PhoneNumberRecord } from '@/core/service/phone-numbers'

export interface TextingNumber {
  id: number
  /** The number, formatted for display. */
  text: string
  name: string
  /** Most carriers reject texts from numbers without a campaign. */
  lacksCampaign: boolean
}

/** Creates the query for numbers that can receive texts and don't belong to a group yet. */
export function textingNumbersWithoutGroupQuery(pbxId: number) {
  return queryOptions({ ...allPhoneNumbersQuery(pbxId), select: getAvailableNumbers })
}

function getAvailableNumbers(numbers: readonly PhoneNumberRecord[]): TextingNumber[] {
  return numbers
    .filter(
      ({ sms_activated_at, sms_information: texting, local_presence }) =>
        sms_activated_at && !texting?.relay && !texting?.group_name && !local_presence,
    )
    .map(({ id, number, name, ...record }) => ({
      id,
      text: formatPhoneNumberLocal(number),
      name,
      lacksCampaign: lacksCampaign(record),
    }))
}

/** Merges the group's numbers with the available ones. Data from the group takes precedence. */
export function mergeTextingNumbers(
  availableNumbers: readonly TextingNumber[],
  groupNumbers: readonly MessageGroupPhoneNumber[],
): TextingNumber[] {
  const numbersById = new Map(availableNumbers.map(number => [number.id, number]))
  for (const { id, number_for_display: text, name, ...record } of groupNumbers) {
    numbersById.set(id, { id, text, name: name ?? '', lacksCampaign: lacksCampaign(record) })
  }
  return [...numbersById.values()]
}

export function formatTextingNumber({ text, name }: TextingNumber): string {
  return name ? `${text} (${name})` : text
}

/** A missing `campaign_id` means that the service doesn't use campaigns. */
function lacksCampaign(number: { campaign_id?: string | null | undefined }): boolean {
  return (
    getApiEnvironment() !== ApiEnvironment.PRODUCTION_UK &&
    number.campaign_id !== undefined &&
    !number.campaign_id
  )
}
