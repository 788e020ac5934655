// Sections of the filter dialog, which are parameters of the request. The id of an item also contains its value, as
// in `missed_type=voicemail`.
import type { TFunction } from 'i18next'
import type { PhoneNumber } from '@/core/service/phone-numbers'
import type { UserSummary } from '@/core/service/users'
import { type FilterSection, listSelectedFilterItems } from '@/ui/filter/filter-sections'
import { FOLLOW_UP_STATUSES } from '../follow-up'
import type { MissedCallFilter } from '../missed-call-list'

const PARAMETERS = ['missed_type', 'missed_call_return_status', 'follow_up_users', 'to_formatted'] as const
type Parameter = (typeof PARAMETERS)[number]

/** Options of the filters. Undefined until they are loaded. */
interface LoadedOptions {
  users: readonly UserSummary[] | undefined
  phoneNumbers: readonly PhoneNumber[] | undefined
}

const collator = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' })

/** Returns the sections of the filter dialog. A section whose options aren't loaded yet is left out. */
export function getMissedCallFilterSections(
  t: TFunction,
  selectedIds: readonly string[],
  { users, phoneNumbers }: LoadedOptions,
): FilterSection[] {
  const toSection = (
    title: string,
    parameter: Parameter,
    items: readonly [value: string | number, title: string][],
  ) => ({
    id: parameter,
    title,
    rows: [
      {
        items: items.map(([value, itemTitle]) => {
          const id = `${parameter}=${value}`
          return { id, title: itemTitle, isSelected: selectedIds.includes(id) }
        }),
      },
    ],
  })
  return [
    toSection(t('missedCalls.filters.sections.type'), 'missed_type', [
      ['voicemail', t('missedCalls.filters.type.voicemail')],
      ['abandoned', t('missedCalls.filters.type.abandoned')],
    ]),
    toSection(
      t('missedCalls.filters.sections.status'),
      'missed_call_return_status',
      FOLLOW_UP_STATUSES.map(({ value, text }) => [value, t(text)]),
    ),
    ...(users
      ? [
          toSection(
            t('missedCalls.filters.sections.user'),
            'follow_up_users',
            users.map(({ id, full_name }) => [
              id,
              full_name || t('missedCalls.filters.userFallback', { id }),
            ]),
          ),
        ]
      : []),
    ...(phoneNumbers
      ? [
          toSection(
            t('missedCalls.filters.sections.phoneNumber'),
            'to_formatted',
            phoneNumbers.map(toNumberOption).toSorted(([, one], [, other]) => collator.compare(one, other)),
          ),
        ]
      : []),
  ]
}

/** Returns the ids of the items selected in the dialog, and the earlier ones that the dialog could not offer. */
export function getSelectedFilterIds(
  before: readonly string[],
  sections: readonly FilterSection[],
): string[] {
  const availableIds = new Set(
    sections.flatMap(({ rows }) => rows.flatMap(({ items }) => items.map(({ id }) => id))),
  )
  return [
    ...before.filter(id => !availableIds.has(id)),
    ...listSelectedFilterItems(sections).map(({ item }) => item.id),
  ]
}

/** Converts the ids of the selected filter items to the filter of the request. */
export function toMissedCallFilter(selectedIds: readonly string[]): MissedCallFilter {
  const getValues = (parameter: Parameter) => {
    const prefix = `${parameter}=`
    const values = selectedIds.filter(id => id.startsWith(prefix)).map(id => id.slice(prefix.length))
    return values.length > 0 ? values : undefined
  }
  return {
    missed_type: getValues('missed_type'),
    missed_call_return_status: getValues('missed_call_return_status'),
    follow_up_users: getValues('follow_up_users')?.map(Number),
    to_formatted: getValues('to_formatted'),
  }
}

function toNumberOption({
  name,
  number,
  number_for_display: displayNumber,
}: PhoneNumber): [value: string, title: string] {
  return [toNationalDigits(displayNumber || number), name || displayNumber || number]
}

/** The service stores the numbers of a PBX without the country code. */
function toNationalDigits(number: string): string {
  const digits = number.replace(/^\+1/, '').replace(/\D/g, '')
  return digits.length === 11 ? digits.replace(/^1/, '') : digits
}

/** Returns the selected filters with their titles, for `FilterChips`. */
export function getSelectedFilterChips(selectedIds: readonly string[], sections: readonly FilterSection[]) {
  const titles = new Map(listSelectedFilterItems(sections).map(({ item, itemTitle }) => [item.id, itemTitle]))
  return selectedIds.map(key => ({ key, title: titles.get(key) ?? '' }))
}
