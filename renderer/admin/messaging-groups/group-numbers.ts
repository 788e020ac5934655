// Which numbers a message group can have, and what is said of them.
import { queryOptions } from '@tanstack/react-query'
import { formatPhoneNumberLocal } from '@/core/formats/phone-numbers'
import { ApiEnvironment, getApiEnvironment } from '@/core/platform/environment'
import { phoneNumbersOfPbxQuery } from '@/core/records/phone-numbers'
import type { MessageGroupNumber } from '@/core/service/messaging'
import type { PhoneNumberRecord } from '@/core/service/phone-numbers'

export interface GroupNumber {
  id: number
  /** As people read it. */
  text: string
  name: string
  /** Without a campaign most carriers refuse its texts. */
  lacksCampaign: boolean
}

/** Those that take texts for nobody yet. */
export function freeNumbersQuery(pbxId: number) {
  return queryOptions({ ...phoneNumbersOfPbxQuery(pbxId), select: listFreeNumbers })
}

function listFreeNumbers(numbers: readonly PhoneNumberRecord[]): GroupNumber[] {
  return numbers
    .filter(
      ({ sms_activated_at, sms_information: texts, local_presence }) =>
        sms_activated_at && !texts?.relay && !texts?.group_name && !local_presence,
    )
    .map(({ id, number, name, ...record }) => ({
      id,
      text: formatPhoneNumberLocal(number),
      name,
      lacksCampaign: lacksCampaign(record),
    }))
}

/** With its own ones; what the group tells of these holds. */
export function joinNumbers(free: readonly GroupNumber[], own: readonly MessageGroupNumber[]): GroupNumber[] {
  const all = new Map(free.map(number => [number.id, number]))
  for (const { id, number_for_display: text, name, ...record } of own) {
    all.set(id, { id, text, name: name ?? '', lacksCampaign: lacksCampaign(record) })
  }
  return [...all.values()]
}

export function describeNumber({ text, name }: GroupNumber): string {
  return name ? `${text} (${name})` : text
}

/** A service that tells nothing of campaigns has nothing against the number. */
function lacksCampaign(number: { campaign_id?: string | null | undefined }): boolean {
  return (
    getApiEnvironment() !== ApiEnvironment.PRODUCTION_UK &&
    number.campaign_id !== undefined &&
    !number.campaign_id
  )
}
