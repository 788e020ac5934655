import { type ReactNode, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ButtonVariant, ReportingButton } from '../button/vantri-button'
import styles from './growing-rows.module.css'

export type RowCount = readonly [count: number, setCount: (count: number) => void]

/** Returns how many rows are shown: one page, until the user asks for more. It is one page again for another `list`. */
export function useRowCount(pageSize: number, list: string): RowCount {
  const [grown, setGrown] = useState({ list, count: pageSize })
  return [grown.list === list ? grown.count : pageSize, count => setGrown({ list, count })]
}

interface GrowingRowsProps {
  total: number
  pageSize: number
  /** What `useRowCount` returns, for a list that is unmounted while its next rows load. */
  rowCount?: RowCount
  /** The button may stand in more than one place; it is nothing once all rows are shown. */
  children: (shownCount: number, showMore: ReactNode) => ReactNode
}

/** As many rows as one page has, and one page more with each press. Another `key` begins anew. */
export function GrowingRows({ total, pageSize, rowCount, children }: GrowingRowsProps) {
  const { t } = useTranslation()
  const frame = useRef<HTMLDivElement>(null)
  const ownCount = useState(pageSize)
  const [count, setCount] = rowCount ?? ownCount
  const remaining = total - count
  const showMore = remaining > 0 && (
    <ReportingButton
      className={styles.more}
      variant={ButtonVariant.Default_100}
      onClick={() => {
        // The button goes with the last rows: the keyboard goes on from here.
        if (remaining <= pageSize) frame.current?.focus({ preventScroll: true })
        setCount(count + pageSize)
      }}
    >
      {t('numberComparisonDashboard.showMore', { remaining: remaining.toLocaleString() })} ▾
    </ReportingButton>
  )
  return (
    <div ref={frame} tabIndex={-1} className={styles.rows}>
      {children(Math.min(count, total), showMore)}
    </div>
  )
}
