// Labels, colors and formats for phone numbers and their fields.
import type { TFunction } from 'i18next'
import parsePhoneNumber from 'libphonenumber-js/min'
import { createDateFormatter } from '@/core/formats/date-formatter'
import type { PhoneNumberRecord } from '@/core/service/phone-numbers'
import { appI18n } from '@/core/texts/app-i18n'
import type { AccentColorName } from '@/ui/theme/themes'

const TYPES = [
  { value: 'caller_id', label: 'phoneNumbers.types.callerId' },
  { value: 'sms_only', label: 'phoneNumbers.types.smsOnly' },
  { value: 'standard', label: 'phoneNumbers.types.standard' },
  { value: 'temporary', label: 'phoneNumbers.types.temporary' },
] as const

/** Types that only older numbers have. They can no longer be selected. */
const FORMER_TYPES = new Map([
  ['fax', 'Fax'],
  ['efax', 'eFax'],
  ['sms', 'SMS'],
])

const TYPE_COLORS: Partial<Record<string, AccentColorName>> = {
  caller_id: 'purple',
  sms_only: 'cyan',
  temporary: 'orange',
  fax: 'purple',
  efax: 'blue',
  sms: 'cyan',
}

const STATUS_COLORS: Partial<Record<string, AccentColorName>> = {
  active: 'green',
  'pending port': 'blue',
  porting: 'purple',
  foc: 'blue',
  'port rejected': 'orange',
  deleted: 'red',
  inactive: 'orange',
  suspended: 'orange',
  disconnected: 'red',
  pending: 'blue',
  canceled: 'red',
}

/** Returns the types that can be selected, with translated labels. */
export function getPhoneNumberTypeOptions(t: TFunction): { value: string; label: string }[] {
  return TYPES.map(({ value, label }) => ({ value, label: t(label) }))
}

export function formatPhoneNumberType(t: TFunction, type: string): string {
  const selectableType = TYPES.find(({ value }) => value === type)
  return selectableType ? t(selectableType.label) : (FORMER_TYPES.get(type) ?? type)
}

export function getPhoneNumberTypeColor(type: string): AccentColorName {
  return TYPE_COLORS[type.toLowerCase()] ?? 'gray'
}

export function getPhoneNumberStatusColor(status: string): AccentColorName {
  return STATUS_COLORS[status.toLowerCase()] ?? 'gray'
}

/** Pools of numbers that make calls of a line appear local. Their names are not translated. */
export const LOCAL_PRESENCE_GROUP_OPTIONS = Array.from({ length: 7 }, (_, value) => ({
  value,
  label: value === 0 ? 'Off' : `Group ${value}`,
}))

/** Formats a phone number, without the country code for the United States. Other text is returned unchanged. */
export function formatPhoneNumberNationalIfUs(text: string | null | undefined): string {
  const number = text ? parsePhoneNumber(text) : undefined
  if (!number) return text ?? ''
  return number.country === 'US' ? number.formatNational() : number.formatInternational()
}

export function getPhoneNumberCountry({ country_code, number }: PhoneNumberRecord): string | undefined {
  return country_code || parsePhoneNumber(number)?.country
}

/** Formats the date of a moment. Returns a dash if there is none. */
export function formatDateOrDash(moment: string | null | undefined): string {
  const instant = new Date(moment ?? Number.NaN)
  if (Number.isNaN(instant.getTime())) return '—'
  return createDateFormatter(appI18n.language, { dateStyle: 'medium' }).format(instant)
}
