import { useAtomValue } from 'jotai'
import { Download, LoaderCircle } from 'lucide-react'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { CallDirection } from '@/core/formats/call-records'
import { appI18n } from '@/core/texts/app-i18n'
import { DISABLED_BUTTON_ATTRIBUTES } from '@/ui/button/disabled-button'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { Tooltip } from '@/ui/button/tooltip'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { type DateTimeRange, dateTimeRangeToDates } from '@/ui/date-range/date-range-presets'
import type { CallListParams } from '../call-list-query'
import {
  allowNewExportIfFiltersChanged,
  callsExportStatusAtom,
  exportCalls,
  isExporting,
} from './calls-export'
import styles from './export-button.module.css'

const LABELS = {
  idle: 'calls.export.button',
  starting: 'calls.export.starting',
  pending: 'calls.export.preparing',
  processing: 'calls.export.processing',
  completed: 'calls.export.completed',
  failed: 'calls.export.button',
} as const

interface ExportButtonProps {
  pbxId: number
  filter: CallListParams
  range: DateTimeRange
  /** Shows only an icon. */
  isCompact?: boolean
}

export function ExportCallsButton({ pbxId, filter, range, isCompact = false }: ExportButtonProps) {
  const { t } = useTranslation()
  const status = useAtomValue(callsExportStatusAtom)
  const { after, before } = dateTimeRangeToDates(range)
  const [direction] = filter.directions ?? []
  const exportFilters = after &&
    before && {
      startDate: after.toISOString(),
      endDate: before.toISOString(),
      pbxIds: [pbxId],
      direction: Object.values(CallDirection).find(known => known === direction),
      answered: filter.is_missed === undefined ? undefined : !filter.is_missed,
      hasVoicemail: filter.has_voicemail,
    }
  // This also runs when an export ends, since the filters may have changed in the meantime.
  useEffect(() => {
    if (!isExporting(status)) allowNewExportIfFiltersChanged(exportFilters)
  })

  const unsupported = listUnsupportedFilters(filter)
  const start = () => {
    if (exportFilters) void exportCalls(exportFilters)
  }
  const isDisabled = !exportFilters || status === 'completed' || unsupported.length > 0
  const unsupportedFiltersText =
    unsupported.length > 0 && `${t('calls.export.unsupportedFiltersHeader')} ${unsupported.join(', ')}`
  if (isCompact) {
    const isBusy = isExporting(status)
    return (
      <IconButton
        variant={IconButtonVariant.Default_200}
        actionIcon={isBusy ? LoaderCircle : Download}
        {...(isBusy && { iconProps: { className: styles.spinning }, 'aria-busy': true })}
        ariaLabel={t('calls.export.button')}
        tooltipText={unsupportedFiltersText || t(LABELS[status])}
        onClick={start}
        {...((isDisabled || isBusy) && DISABLED_BUTTON_ATTRIBUTES)}
      />
    )
  }
  return (
    <Tooltip disabled={!unsupportedFiltersText} content={unsupportedFiltersText}>
      <VantriButton
        variant={ButtonVariant.Default_200}
        leftIcon={Download}
        aria-label={t('calls.export.button')}
        disabled={isDisabled}
        isLoading={isExporting(status)}
        onClick={start}
      >
        {t(LABELS[status])}
      </VantriButton>
    </Tooltip>
  )
}

/** Returns the labels of the active filters that the export doesn't support. */
function listUnsupportedFilters(filter: CallListParams): string[] {
  const { t } = appI18n
  const { directions = [] } = filter
  const hasSelection = (list: unknown[] | undefined) => list !== undefined && list.length > 0
  const filters: [isActive: boolean, text: string][] = [
    [directions.includes(CallDirection.Internal), t('callFilters.direction.internal')],
    [
      directions.length > 1 && !directions.includes(CallDirection.Internal),
      t('callFilters.sections.direction'),
    ],
    [Boolean(filter.search), t('calls.export.filterSearch')],
    [
      filter.duration_in_seconds_gte !== undefined || filter.duration_in_seconds_lt !== undefined,
      t('callFilters.sections.duration'),
    ],
    [hasSelection(filter.voip_profile_ids), t('callFilters.sections.aiAgent')],
    [hasSelection(filter.statuses), t('callFilters.sections.status')],
    [
      hasSelection(filter.office_overall_sentiment_score) ||
        hasSelection(filter.customer_overall_sentiment_score),
      t('callFilters.sections.sentiment'),
    ],
    [hasSelection(filter.related_user_ids), t('callFilters.sections.user')],
    [filter.is_externally_transferred !== undefined, t('callFilters.callTrait.externallyTransferred')],
  ]
  return filters.flatMap(([isActive, text]) => (isActive ? [text] : []))
}
