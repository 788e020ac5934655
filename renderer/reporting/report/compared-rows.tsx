import type { ReactNode } from 'react'
import { GrowingRows, type RowCount } from '@/ui/list/growing-rows'
import { ReportHeading } from './report-heading'
import type { ReportView } from './view-toggle'

interface ComparedRowsProps {
  title: string
  view: ReportView
  total: number
  pageSize: number
  rowCount: RowCount
  /** The button may stand in more than one place. */
  children: (shownCount: number, showMore: ReactNode) => ReactNode
}

/** What a report compares, as chart or table: a page of it at first. */
export function ComparedRows({ title, view, total, pageSize, rowCount, children }: ComparedRowsProps) {
  return (
    <GrowingRows {...{ total, pageSize, rowCount }}>
      {(shownCount, showMore) => (
        <>
          <ReportHeading title={title} shown={view === 'chart' && { count: shownCount, total }} />
          {children(shownCount, showMore)}
        </>
      )}
    </GrowingRows>
  )
}
