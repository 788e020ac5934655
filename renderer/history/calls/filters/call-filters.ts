// The sections of the filter dialog. The id of an item is a parameter of the page's URL with its value:
// `dir=inbound`.
import { Frown, Meh, Smile } from 'lucide-react'
import { CallDirection } from '@/core/formats/call-records'
import { CallStatus } from '@/core/service/calls'
import type { UserSummary } from '@/core/service/users'
import type { LineAssignee } from '@/core/service/voip-profiles'
import { appI18n } from '@/core/texts/app-i18n'
import {
  countSelectedFilterItems,
  type FilterItem,
  type FilterSection,
  listSelectedFilterItems,
} from '@/ui/filter/filter-sections'
import type { IconComponent } from '@/ui/icons/icon-component'
import { readIdListParam, readListParam } from '../search/call-search'

/** What the filters offer. The lists are undefined until they are loaded. */
interface CallFilterOptions {
  users: UserSummary[] | undefined
  assistants: LineAssignee[] | undefined
  hasSentiments: boolean
}

const PARAMETERS = [
  'dir',
  'miss',
  'vp',
  'agent_sentiment',
  'customer_sentiment',
  'status',
  'vmr',
  'trnsfr',
  'dur_gte',
  'dur_lt',
  'u',
] as const
type Parameter = (typeof PARAMETERS)[number]

/** Returns the sections of the dialog with the selection from the URL. */
export function getCallFilterSections(params: URLSearchParams, options: CallFilterOptions): FilterSection[] {
  const { t } = appI18n
  const createItem = (parameter: Parameter, value: string | number, title: string, icon?: IconComponent) => ({
    id: `${parameter}=${value}`,
    title,
    isSelected: readListParam(params, parameter).some(selected => selected.toLowerCase() === String(value)),
    ...(icon && { icon }),
  })
  const createPersonItems = (
    parameter: Parameter,
    people: (UserSummary | LineAssignee)[] | undefined,
    unknownName: string,
  ) => {
    const missingIds = readIdListParam(params, parameter).filter(
      id => !people?.some(person => person.id === id),
    )
    return [
      ...(people ?? []).map(({ id, full_name }) => createItem(parameter, id, full_name || unknownName)),
      // Selected people who aren't loaded are included, so that the user can deselect them.
      ...missingIds.map(id => createItem(parameter, id, unknownName)),
    ]
  }
  const createSentimentItems = (parameter: Parameter) => [
    createItem(parameter, 'negative', t('callFilters.sentiment.negative'), Frown),
    createItem(parameter, 'neutral', t('callFilters.sentiment.neutral'), Meh),
    createItem(parameter, 'positive', t('callFilters.sentiment.positive'), Smile),
  ]
  const createDurationItems = (parameter: Parameter) => {
    // Stored searches may contain several durations, of which the first counts.
    const [seconds] = readIdListParam(params, parameter)
    return [
      createItem(parameter, 10, t('callFilters.duration.tenSeconds')),
      createItem(parameter, 60, t('callFilters.duration.oneMinute')),
      createItem(parameter, 300, t('callFilters.duration.fiveMinutes')),
      createItem(parameter, 600, t('callFilters.duration.tenMinutes')),
    ].map(item => ({ ...item, isSelected: item.id === `${parameter}=${seconds}` }))
  }

  const assistants = createPersonItems('vp', options.assistants, t('callFilters.aiAgent.unknown'))
  const users = createPersonItems('u', options.users, t('callFilters.user.unknown'))
  const sentiments: FilterSection = {
    id: 'sentiment',
    title: t('callFilters.sections.sentiment'),
    rows: [
      { title: t('callFilters.sentiment.office'), items: createSentimentItems('agent_sentiment') },
      { title: t('callFilters.sentiment.patient'), items: createSentimentItems('customer_sentiment') },
    ],
  }
  const hasSentiments = options.hasSentiments || countSelectedFilterItems([sentiments]) > 0
  return [
    toSection('direction', [
      createItem('dir', CallDirection.Inbound, t('callFilters.direction.inbound')),
      createItem('dir', CallDirection.Outbound, t('callFilters.direction.outbound')),
      createItem('dir', CallDirection.Internal, t('callFilters.direction.internal')),
    ]),
    {
      ...toSection('outcome', [
        createItem('miss', 1, t('callFilters.outcome.missed')),
        createItem('miss', 0, t('callFilters.outcome.answered')),
      ]),
      rule: 'one-per-row',
      // Outbound calls can't be missed.
      isDisabled: isOnlyOutboundSelected,
    },
    ...(assistants.length > 0 ? [toSection('aiAgent', assistants)] : []),
    ...(hasSentiments ? [sentiments] : []),
    toSection('status', [
      createItem('status', CallStatus.InProgress, t('callFilters.status.inProgress')),
      createItem('status', CallStatus.Completed, t('callFilters.status.completed')),
      createItem('status', CallStatus.Failed, t('callFilters.status.failed')),
      createItem('status', CallStatus.Canceled, t('callFilters.status.canceled')),
      createItem('status', CallStatus.Busy, t('callFilters.status.busy')),
    ]),
    toSection('callTrait', [
      createItem('vmr', 1, t('callFilters.callTrait.voicemailRecorded')),
      createItem('trnsfr', 1, t('callFilters.callTrait.externallyTransferred')),
    ]),
    {
      id: 'duration',
      rule: 'duration',
      title: t('callFilters.sections.duration'),
      rows: [
        { title: t('callFilters.duration.longerThan'), items: createDurationItems('dur_gte') },
        { title: t('callFilters.duration.shorterThan'), items: createDurationItems('dur_lt') },
      ],
    },
    ...(options.users || users.length > 0 ? [toSection('user', users)] : []),
  ]
}

/** Returns the URL parameters with the filters replaced by the selection in the dialog. */
export function getParamsWithCallFilters(
  params: URLSearchParams,
  sections: readonly FilterSection[],
): URLSearchParams {
  const next = new URLSearchParams(params)
  for (const parameter of PARAMETERS) next.delete(parameter)
  for (const { item } of listSelectedFilterItems(sections)) {
    const [parameter = '', value = ''] = item.id.split('=')
    next.set(parameter, [...readListParam(next, parameter), value].join(','))
  }
  return next
}

function isOnlyOutboundSelected(sections: readonly FilterSection[]): boolean {
  const directions = listSelectedFilterItems(sections.filter(({ id }) => id === 'direction'))
  return directions.length === 1 && directions[0]?.item.id === `dir=${CallDirection.Outbound}`
}

type PlainSection = 'direction' | 'outcome' | 'aiAgent' | 'status' | 'callTrait' | 'user'

function toSection(id: PlainSection, items: FilterItem[]): FilterSection {
  return { id, title: appI18n.t(`callFilters.sections.${id}`), rows: [{ items }] }
}
