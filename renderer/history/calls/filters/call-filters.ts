// The sections of the filter dialog. The id of an item is a parameter of the page's URL with its value:
// `dir=inbound`.
import { Frown, Meh, Smile } from 'lucide-react'
import { CallDirection } from '@/core/formats/call-records'
import { CallStatus } from '@/core/service/calls'
import type { UserSummary } from '@/core/service/users'
import type { VoipProfile } from '@/core/service/voip-profiles'
import { appI18n } from '@/core/texts/app-i18n'
import {
  countSelectedFilterItems,
  type FilterItem,
  type FilterSection,
  listSelectedFilterItems,
} from '@/ui/filter/filter-sections'
import type { IconComponent } from '@/ui/icons/icon-component'
import { readIdListParam, readListParam } from '../search/call-search'

/** The options of the filters. Undefined until they are loaded. */
interface KnownPeople {
  users: UserSummary[] | undefined
  assistants: VoipProfile[] | undefined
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
export function getCallFilterSections(params: URLSearchParams, people: KnownPeople): FilterSection[] {
  const { t } = appI18n
  const offer = (parameter: Parameter, value: string | number, title: string, icon?: IconComponent) => ({
    id: `${parameter}=${value}`,
    title,
    isSelected: readListParam(params, parameter).some(chosen => chosen.toLowerCase() === String(value)),
    ...(icon && { icon }),
  })
  const offerPeople = (
    parameter: Parameter,
    known: (UserSummary | VoipProfile)[] | undefined,
    unknown: string,
  ) => {
    const strangers = readIdListParam(params, parameter).filter(
      id => !known?.some(person => person.id === id),
    )
    return [
      ...(known ?? []).map(({ id, full_name }) => offer(parameter, id, full_name || unknown)),
      // Selected people who aren't loaded are included, so that the user can deselect them.
      ...strangers.map(id => offer(parameter, id, unknown)),
    ]
  }
  const offerSentiments = (parameter: Parameter) => [
    offer(parameter, 'negative', t('callFilters.sentiment.negative'), Frown),
    offer(parameter, 'neutral', t('callFilters.sentiment.neutral'), Meh),
    offer(parameter, 'positive', t('callFilters.sentiment.positive'), Smile),
  ]
  const offerDurations = (parameter: Parameter) => {
    // Stored searches may contain several durations, of which the first counts.
    const [seconds] = readIdListParam(params, parameter)
    return [
      offer(parameter, 10, t('callFilters.duration.tenSeconds')),
      offer(parameter, 60, t('callFilters.duration.oneMinute')),
      offer(parameter, 300, t('callFilters.duration.fiveMinutes')),
      offer(parameter, 600, t('callFilters.duration.tenMinutes')),
    ].map(item => ({ ...item, isSelected: item.id === `${parameter}=${seconds}` }))
  }

  const assistants = offerPeople('vp', people.assistants, t('callFilters.aiAgent.unknown'))
  const users = offerPeople('u', people.users, t('callFilters.user.unknown'))
  const sentiments: FilterSection = {
    id: 'sentiment',
    title: t('callFilters.sections.sentiment'),
    rows: [
      { title: t('callFilters.sentiment.office'), items: offerSentiments('agent_sentiment') },
      { title: t('callFilters.sentiment.patient'), items: offerSentiments('customer_sentiment') },
    ],
  }
  const hasSentiments = people.hasSentiments || countSelectedFilterItems([sentiments]) > 0
  const outcomes = [
    offer('miss', 1, t('callFilters.outcome.missed')),
    offer('miss', 0, t('callFilters.outcome.answered')),
  ]
  return [
    toSection('direction', [
      offer('dir', CallDirection.Inbound, t('callFilters.direction.inbound')),
      offer('dir', CallDirection.Outbound, t('callFilters.direction.outbound')),
      offer('dir', CallDirection.Internal, t('callFilters.direction.internal')),
    ]),
    {
      ...toSection(
        'outcome',
        isOutboundOnly(params)
          ? outcomes.map(outcome => ({ ...outcome, isSelected: false, isDisabled: true }))
          : outcomes,
      ),
      rule: 'one-per-row',
    },
    ...(assistants.length > 0 ? [toSection('aiAgent', assistants)] : []),
    ...(hasSentiments ? [sentiments] : []),
    toSection('status', [
      offer('status', CallStatus.InProgress, t('callFilters.status.inProgress')),
      offer('status', CallStatus.Completed, t('callFilters.status.completed')),
      offer('status', CallStatus.Failed, t('callFilters.status.failed')),
      offer('status', CallStatus.Canceled, t('callFilters.status.canceled')),
      offer('status', CallStatus.Busy, t('callFilters.status.busy')),
    ]),
    toSection('callTrait', [
      offer('vmr', 1, t('callFilters.callTrait.voicemailRecorded')),
      offer('trnsfr', 1, t('callFilters.callTrait.externallyTransferred')),
    ]),
    {
      id: 'duration',
      rule: 'duration',
      title: t('callFilters.sections.duration'),
      rows: [
        { title: t('callFilters.duration.longerThan'), items: offerDurations('dur_gte') },
        { title: t('callFilters.duration.shorterThan'), items: offerDurations('dur_lt') },
      ],
    },
    ...(people.users || users.length > 0 ? [toSection('user', users)] : []),
  ]
}

/** Returns the URL parameters with the filters replaced by the selection in the dialog. */
export function setCallFilterParams(
  params: URLSearchParams,
  sections: readonly FilterSection[],
): URLSearchParams {
  const next = new URLSearchParams(params)
  for (const parameter of PARAMETERS) next.delete(parameter)
  for (const { item } of listSelectedFilterItems(sections)) {
    const [parameter = '', value = ''] = item.id.split('=')
    next.set(parameter, [...readListParam(next, parameter), value].join(','))
  }
  // Outbound calls can't be missed.
  if (isOutboundOnly(next)) next.delete('miss')
  return next
}

function isOutboundOnly(params: URLSearchParams): boolean {
  return params.get('dir') === CallDirection.Outbound
}

type PlainSection = 'direction' | 'outcome' | 'aiAgent' | 'status' | 'callTrait' | 'user'

function toSection(id: PlainSection, items: FilterItem[]): FilterSection {
  return { id, title: appI18n.t(`callFilters.sections.${id}`), rows: [{ items }] }
}
