// Renders one bar per row, one below the other. The library re-renders all bars of a chart when one is added, so the
// rows are split into several charts that look like one.
import { memo, type ReactNode } from 'react'
import { Bar, BarChart, CartesianGrid, Tooltip, XAxis, YAxis, type YAxisTickContentProps } from 'recharts'
import { useIsNarrow } from '@/core/page/window-size'
import { AXIS_LABEL_PROPS } from './axis-label-props'
import styles from './chart.module.css'
import { ChartTooltip } from './chart-tooltip'

const ROW_HEIGHT = 50
const AXIS_HEIGHT = 30
const TOP_MARGIN = 10
const VALUE_LABEL_WIDTH = 60
const MIN_SCALE = 10
const NARROW_LABEL_WIDTH = 132

const COLORS = ['blue', 'orange', 'pink', 'green', 'purple']

interface ChartRow {
  key: string
  label: string
  value: number
  /** Content of the bar's tooltip. */
  details: ReactNode
}

interface HorizontalBarChartProps {
  /** Accessible name of the chart. */
  label: string
  /** Must be the same array while its rows are the same, so that the memoized batches don't re-render. */
  rows: readonly ChartRow[]
  /** Number of rows to render, from the start of the list. */
  shownCount: number
  batchSize: number
  labelWidth: number
}

export function HorizontalBarChart({
  label,
  rows,
  shownCount,
  batchSize,
  labelWidth,
}: HorizontalBarChartProps) {
  const isNarrow = useIsNarrow()
  const scale = Math.max(MIN_SCALE, ...rows.slice(0, shownCount).map(({ value }) => value))
  const starts = Array.from({ length: Math.ceil(shownCount / batchSize) }, (_, batch) => batch * batchSize)
  return (
    // biome-ignore lint/a11y/useSemanticElements: a group of charts, not of form fields
    <div role="group" aria-label={label} className={styles.chart}>
      {starts.map(start => (
        <Batch
          key={start}
          {...{ rows, start, scale, isNarrow }}
          labelWidth={isNarrow ? NARROW_LABEL_WIDTH : labelWidth}
          end={Math.min(start + batchSize, shownCount)}
          isLast={start + batchSize >= shownCount}
        />
      ))}
    </div>
  )
}

interface BatchProps extends Pick<HorizontalBarChartProps, 'rows' | 'labelWidth'> {
  start: number
  end: number
  scale: number
  isNarrow: boolean
  /** Only the last batch shows the axis with the values. */
  isLast: boolean
}

const Batch = memo(function Batch({ rows, start, end, scale, isLast, isNarrow, labelWidth }: BatchProps) {
  const bars = rows.slice(start, end).map((row, index) => ({
    ...row,
    fill: `var(--${COLORS[(start + index) % COLORS.length]}-400)`,
  }))
  const isFirst = start === 0
  const renderLabel = ({ index, y }: YAxisTickContentProps) => (
    <foreignObject x={0} y={Number(y) - ROW_HEIGHT / 2} width={labelWidth - 8} height={ROW_HEIGHT}>
      <div className={styles.rowLabel} title={bars[index]?.label}>
        {bars[index]?.label}
      </div>
    </foreignObject>
  )
  return (
    <BarChart
      responsive
      layout="vertical"
      style={{
        width: '100%',
        height: bars.length * ROW_HEIGHT + AXIS_HEIGHT + (isFirst ? TOP_MARGIN : 0),
        marginTop: isFirst ? 0 : -AXIS_HEIGHT,
      }}
      margin={{ top: isFirst ? TOP_MARGIN : 0, right: VALUE_LABEL_WIDTH, bottom: 0, left: 0 }}
      data={bars}
    >
      <CartesianGrid horizontal={false} />
      <XAxis
        type="number"
        domain={[0, scale]}
        allowDecimals={false}
        interval="preserveStartEnd"
        height={AXIS_HEIGHT}
        // All batches have the same grid lines, but only the last one labels them.
        tick={AXIS_LABEL_PROPS}
        tickFormatter={(value: number) => (isLast ? value.toLocaleString() : '')}
        axisLine={isLast}
        tickLine={isLast}
      />
      <YAxis
        type="category"
        dataKey="key"
        width={labelWidth}
        interval={0}
        tick={renderLabel}
        tickLine={false}
        axisLine={false}
      />
      <Tooltip
        isAnimationActive={false}
        // On narrow screens the tooltip needs the full width.
        {...(isNarrow && { position: { x: 0 } })}
        content={({ active, payload }) =>
          active && <ChartTooltip>{payload[0]?.payload.details}</ChartTooltip>
        }
      />
      <Bar
        dataKey="value"
        barSize={38}
        radius={[0, 4, 4, 0]}
        isAnimationActive={false}
        label={{
          position: 'right',
          fill: 'var(--fg-default)',
          formatter: value => Number(value).toLocaleString(),
        }}
      />
    </BarChart>
  )
})
