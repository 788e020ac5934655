import { useQuery } from '@tanstack/react-query'
import { useCallback, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { ExtensionSegment } from '@/core/service/reporting'
import { useApi } from '@/core/session/use-api'
import { useRowCount } from '@/ui/list/expandable-rows'
import { ComparedRows } from '../report/compared-rows'
import type { ReportedPbx } from '../report/in-pbx-time'
import { readPeriod } from '../report/period'
import { ReportBody } from '../report/report-body'
import { ReportPage, useReportRange } from '../report/report-page'
import { reportQuery } from '../report/report-query'
import type { ReportView } from '../report/view-toggle'
import { ExtensionFilters, type ReportedDirection } from './extension-filters'
import { createExtensionLabels, extensionNamesQuery } from './extension-names'
import { compareExtensions, type ExtensionRow, sumExtensions, toExtensionTable } from './extension-rows'
import { ExtensionCharts, ExtensionTable } from './extension-views'

const PAGE_SIZES = { chart: 25, table: 50 }

export function ExtensionComparison({ pbxId, timeZone }: ReportedPbx) {
  const { t } = useTranslation()
  const [range, setRange] = useReportRange(timeZone)
  const [direction, setDirection] = useState<ReportedDirection>('all')
  const [chosen, setChosen] = useState<string[]>([])
  const [view, setView] = useState<ReportView>('chart')
  const rowCount = useRowCount(
    PAGE_SIZES[view],
    [view, direction, range.after, range.before, ...chosen].join(),
  )
  const period = readPeriod(range, timeZone)

  const names = useQuery(extensionNamesQuery(pbxId))
  const { getLabel, getReportLabel } = useMemo(() => createExtensionLabels(names.data), [names.data])
  const { reporting } = useApi()
  const ask = (extension: string[]) =>
    reportQuery(
      'extension-comparison',
      period,
      { pbx: pbxId, direction: direction === 'all' ? undefined : direction, extension },
      reporting.getExtensionComparison,
    )
  const report = useQuery({
    ...ask(chosen),
    select: useCallback(
      (segments: ExtensionSegment[]) => compareExtensions(segments, getReportLabel),
      [getReportLabel],
    ),
  })
  // While another period loads, the filter keeps offering the extensions of the previous one.
  const { data: all } = useQuery(ask([]))
  const [offered, setOffered] = useState(all)
  if (all && all !== offered) setOffered(all)
  const extensions = useMemo(() => offered?.map(({ extension }) => extension) ?? [], [offered])

  // Rows are sorted by name, so they wait until the names have loaded or failed to load.
  const areNamesSettled = names.data !== undefined || names.errorUpdateCount > 0
  const shown = areNamesSettled ? report : { ...report, data: undefined, errorUpdateCount: 0 }
  const rows = shown.data
  return (
    <ReportPage
      title={t('extensionComparisonFilters.title')}
      subtitle={t('extensionComparisonFilters.subtitle')}
      filters={
        <ExtensionFilters
          onDirectionChange={setDirection}
          onChange={setChosen}
          {...{ direction, extensions, getLabel, chosen }}
        />
      }
      readTable={rows?.length ? () => toExtensionTable(rows) : undefined}
      onRangeChange={setRange}
      {...{ timeZone, range }}
    >
      <ReportBody
        name="extensionComparisonDashboard"
        query={shown}
        onViewChange={setView}
        {...{ period, view }}
        isEmpty={({ length }) => length === 0}
        countFigures={countFigures}
      >
        {rows => (
          <ComparedRows
            title={t('extensionComparisonDashboard.chartTitle')}
            total={rows.length}
            pageSize={PAGE_SIZES[view]}
            {...{ view, rowCount }}
          >
            {(shownCount, showMore) =>
              view === 'chart' ? (
                <ExtensionCharts {...{ rows, shownCount, showMore }} />
              ) : (
                <>
                  <ExtensionTable {...{ rows, shownCount }} />
                  {showMore}
                </>
              )
            }
          </ComparedRows>
        )}
      </ReportBody>
    </ReportPage>
  )

  function countFigures(rows: readonly ExtensionRow[]) {
    const { calls, minutes, top } = sumExtensions(rows)
    return [
      {
        value: calls,
        label: t('extensionComparisonDashboard.counters.totalCalls.title'),
        subtitle: t('extensionComparisonDashboard.counters.totalCalls.subtitle'),
      },
      {
        value: rows.length && Math.round(calls / rows.length),
        label: t('extensionComparisonDashboard.counters.averageCalls.title'),
        subtitle: t('extensionComparisonDashboard.counters.averageCalls.subtitle'),
      },
      {
        value: rows.length && Math.round(minutes / rows.length),
        label: t('extensionComparisonDashboard.counters.averageMinutes.title'),
        subtitle: t('extensionComparisonDashboard.counters.averageMinutes.subtitle'),
      },
      {
        value: top?.calls ?? 0,
        label: t('extensionComparisonDashboard.counters.topExtension.title'),
        subtitle: top?.label ?? t('extensionComparisonDashboard.notAvailable'),
      },
    ]
  }
}
