import type { ReactNode } from 'react'
import styles from './report-table.module.css'

interface Column<Row> {
  title: string
  renderCell: (row: Row) => ReactNode
  isNumber?: boolean
}

interface ReportTableProps<Row> {
  label: string
  /** The first column is the header of each row. */
  columns: readonly Column<Row>[]
  rows: readonly Row[]
  getKey: (row: Row) => string
}

export function ReportTable<Row>({
  label,
  columns: [first, ...others],
  rows,
  getKey,
}: ReportTableProps<Row>) {
  if (!first) return null
  return (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard can scroll it sideways
    <section aria-label={label} tabIndex={0} className={styles.frame}>
      <table className={styles.table}>
        <thead>
          <tr>
            {[first, ...others].map(({ title, isNumber }, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two columns may have the same title
              <th key={index} scope="col" data-number={isNumber}>
                {title}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map(row => (
            <tr key={getKey(row)}>
              <th scope="row">{first.renderCell(row)}</th>
              {others.map(({ renderCell, isNumber }, index) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: the columns are never reordered
                <td key={index} data-number={isNumber}>
                  {renderCell(row)}
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </section>
  )
}
