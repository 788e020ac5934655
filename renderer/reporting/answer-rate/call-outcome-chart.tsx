/*
 * Draws the answered and missed calls of a period as pairs of bars, with a tooltip that adds the
 * answer rate. The unit of the period decides both how segments become buckets and how their times
 * are written. Each bucket is identified by its timestamp `at`, which links the data, the axis
 * labels and the tooltip heading. Buckets and formatters are memoized, so other renders reuse
 * them.
 */
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { Bar, BarChart, Tooltip, XAxis, YAxis } from 'recharts'
import { createDateFormatter } from '@/core/formats/date-formatter'
import type { AnswerRateCounts } from '@/core/service/reporting'
import { type CallOutcomeChartPoint, getDailyChartPoints } from '../call-outcome-counts'
import { AXIS_LABEL_PROPS } from '../chart/axis-label-props'
import styles from '../chart/chart.module.css'
import { ChartTooltip } from '../chart/chart-tooltip'
import type { ReportPeriod } from '../report/period'
import { ReportSectionHeading } from '../report/report-section-heading'
import { calculateAnswerRate, getHourlyChartPoints } from './calculate-answer-rate'

const HEIGHT = 350
/**
 * Upper limit for the labels offered to the axis, which may show fewer.
 */
const MAX_LABELS = 10
/** The last label is wider than the bars above it. Without this margin the library leaves out every second label. */
const LAST_LABEL_MARGIN = 28

interface CallOutcomeChartProps {
  /**
   * Should stay the same array while the data is unchanged, or the buckets are computed on each
   * render.
   */
  segments: readonly AnswerRateCounts[]
  period: ReportPeriod
  timeZone: string
}

/** Shows two bars for each hour or day: the answered and the missed calls. */
export function CallOutcomeChart({ segments, period, timeZone }: CallOutcomeChartProps) {
  const { t, i18n } = useTranslation()
  const { start, unit } = period
  // Hours are plotted as they come, while days are summed by the calendar of the PBX. The
  // dependencies are `start` and `unit`, so a new `period` object with equal values doesn't cause
  // new work.
  const buckets = useMemo(
    () => (unit === 'hour' ? getHourlyChartPoints(segments, start) : getDailyChartPoints(segments, timeZone)),
    [segments, start, unit, timeZone],
  )
  // Rounding up keeps the limit: 24 buckets give a step of 3 and 8 labels, 31 give a step of 4 and
  // also 8. Without buckets the step is 0, but then the filter below has nothing to divide.
  const step = Math.ceil(buckets.length / MAX_LABELS)
  // The ticks must be `at` values of the buckets, since `at` is the data key of the axis.
  const labeledTimes = buckets.filter((_bucket, index) => index % step === 0).map(({ at }) => at)
  const { formatLabel, formatHeading } = useMemo(
    () => createFormatters(unit, timeZone, i18n.language),
    [unit, timeZone, i18n.language],
  )
  const title = t('inboundAnswerRate.rechartTitle', { groupByTitle: unit === 'hour' ? 'Hour' : 'Day' })
  return (
    <figure aria-label={title} className={styles.chart}>
      <ReportSectionHeading title={title} />
      <BarChart
        responsive
        style={{ width: '100%', height: HEIGHT }}
        margin={{ top: 10, right: LAST_LABEL_MARGIN, bottom: 0, left: 0 }}
        data={buckets}
        barGap={0}
        barCategoryGap="10%"
      >
        <XAxis
          dataKey="at"
          tick={AXIS_LABEL_PROPS}
          tickFormatter={formatLabel}
          ticks={labeledTimes}
          // Leaves out more labels where they would overlap.
          interval="equidistantPreserveStart"
        />
        <YAxis
          allowDecimals={false}
          tick={AXIS_LABEL_PROPS}
          tickFormatter={(count: number) => count.toLocaleString()}
        />
        <Tooltip
          isAnimationActive={false}
          content={({ active, payload }) => {
            // The library wraps each bar's data in an entry whose own `payload` is the bucket.
            // Both bars share one bucket, so the first entry is enough. The list is empty while no
            // bar is active.
            const bucket: CallOutcomeChartPoint | undefined = payload[0]?.payload
            if (!active || !bucket) return null
            return (
              <ChartTooltip>
                <strong>{formatHeading(bucket.at)}</strong>
                <p data-tone="answered">
                  {t('inboundAnswerRate.metrics.answered')}: {bucket.answered.toLocaleString()}
                </p>
                <p data-tone="missed">
                  {t('inboundAnswerRate.metrics.missed')}: {bucket.missed.toLocaleString()}
                </p>
                <hr />
                <p>
                  {t('rechartsBarChart.tooltip.answerRate')} {calculateAnswerRate(bucket)}%
                </p>
              </ChartTooltip>
            )
          }}
        />
        <Bar dataKey="answered" fill="var(--blue-solid)" {...BAR_PROPS} />
        <Bar dataKey="missed" fill="var(--red-solid)" {...BAR_PROPS} />
      </BarChart>
    </figure>
  )
}

/** Bars get narrower than `barSize` where there is no room. */
const BAR_PROPS = { barSize: 24, radius: 8, minPointSize: 2, isAnimationActive: false }

/**
 * The time zone must be the one that grouped the days, because `at` is just some moment within a
 * day. A bucket at 05:30 UTC on 9 March 2026 belongs to 8 March in Denver, and formatting it in
 * UTC would show the wrong date.
 */
function createFormatters(unit: 'hour' | 'day', timeZone: string, language: string) {
  const createFormatter = (options: Intl.DateTimeFormatOptions) => {
    const { format } = createDateFormatter(language, { timeZone, ...options })
    // Passes on the timestamp alone, as the axis also hands its `tickFormatter` an index.
    return (at: number) => format(at)
  }
  if (unit === 'hour') {
    const formatTime = createFormatter({ hour: '2-digit', minute: '2-digit' })
    return { formatLabel: formatTime, formatHeading: formatTime }
  }
  const formatDate = createFormatter({ month: '2-digit', day: '2-digit', year: 'numeric' })
  const formatWeekday = createFormatter({ weekday: 'long' })
  return {
    formatLabel: createFormatter({ month: 'numeric', day: 'numeric', year: '2-digit' }),
    // The heading has room for the weekday and the full year, which the axis labels leave out.
    formatHeading: (at: number) => `${formatDate(at)} - ${formatWeekday(at)}`,
  }
}
