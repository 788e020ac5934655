import { type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { findAbsence } from '../records/absence'
import styles from './call-panel.module.css'
import { RefreshCountdown } from './refresh-countdown'

interface CallPanelProps<Call> {
  title: string
  columns: readonly string[]
  /** What `useQuery` returns. */
  calls: { data: readonly Call[] | undefined; isError: boolean; errorUpdateCount: number }
  loading: string
  none: string
  /** A `tr`. */
  drawCall: (call: Call) => ReactNode
  /** Stands there once the calls are known. */
  footer: string
}

const ROWS_MEANWHILE = ['1', '2', '3', '4', '5', '6', '7', '8']

/** Calls under headers that stay, and below them when they will be asked for again. */
export function CallPanel<Call>({
  title,
  columns,
  calls,
  loading,
  none,
  drawCall,
  footer,
}: CallPanelProps<Call>) {
  const { t } = useTranslation()
  const titleId = useId()
  const absence = findAbsence(calls)
  const isLoading = absence === 'loading'
  return (
    <div className={styles.panel}>
      <h2 id={titleId}>{title}</h2>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it */}
      <section className={styles.scroller} tabIndex={0} aria-labelledby={titleId}>
        <table className={styles.table} aria-labelledby={titleId} aria-busy={isLoading}>
          <thead>
            <tr>
              {columns.map(column => (
                <th key={column} scope="col">
                  {column}
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            {isLoading
              ? ROWS_MEANWHILE.map(row => (
                  <tr key={row} className={styles.meanwhile} aria-hidden>
                    <td colSpan={columns.length} />
                  </tr>
                ))
              : calls.data?.map(drawCall)}
            {absence && !isLoading && (
              <tr>
                <td colSpan={columns.length} className={styles.absence}>
                  {absence === 'none' ? none : t('common.genericError')}
                </td>
              </tr>
            )}
          </tbody>
        </table>
      </section>
      <footer className={styles.footer}>
        <span>{isLoading ? loading : absence !== 'failed' && footer}</span>
        <RefreshCountdown />
      </footer>
    </div>
  )
}
