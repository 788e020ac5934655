import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { isGone } from '@/core/cache/failures'
import { announce } from '@/core/page/announcer'
import { ErrorState } from './error-state'
import { LoadingState } from './loading-state'
import type { PlaceholderLayout } from './placeholder'

const FIELD = '[data-scope="field"][data-part="root"]'

export interface LoadedProps<Data> {
  /** What `useQuery` and `useInfiniteQuery` return. */
  query: {
    data: Data | undefined
    error: unknown
    errorUpdateCount: number
    refetch: () => Promise<{ isError: boolean }>
  }
  /** Stands for a record that the service no longer knows. */
  gone?: ReactNode
  /** `alert` is for one field of a form. */
  layout?: PlaceholderLayout
  /** In place of the usual picture. */
  loading?: ReactNode
  /** In place of the usual words. */
  errorTitle?: string
  /** More about the failure, under its title. */
  describeError?: (error: unknown) => string
  children: (data: Data) => ReactNode
}

/** Draws what was asked for once it is known. Until then nothing says that there is none. */
export function Loaded<Data>({
  query,
  gone,
  layout = 'centered',
  loading = layout === 'alert' ? <LoadingState layout="alert" size="sm" /> : <LoadingState />,
  errorTitle,
  describeError,
  children,
}: LoadedProps<Data>) {
  const { t } = useTranslation()
  const { data, error, errorUpdateCount, refetch } = query
  const title = errorTitle ?? t('common.genericError')
  const isKnown = data !== undefined
  // While the question is asked again it has no error, but the last one still stands.
  const [lastError, setLastError] = useState(error)
  if (error && error !== lastError) setLastError(error)

  const around = useRef<HTMLElement>(null)
  // The button that asked again has gone: the keyboard continues in its field, or in the page or dialog around it.
  useEffect(() => {
    if (!isKnown || document.activeElement !== document.body) return
    const isField = around.current?.matches(FIELD)
    const target = isField ? around.current?.querySelector<HTMLElement>('input, button') : around.current
    target?.focus()
  }, [isKnown])

  // What a list has told may have been deleted since.
  if (isKnown && !(gone && isGone(error))) return children(data)
  // `errorUpdateCount` does not count the errors of a query's `select`.
  if (errorUpdateCount === 0 && !error) return loading
  if (gone && isGone(lastError)) return gone
  const askAgain = async () => {
    around.current = document.activeElement?.closest<HTMLElement>(`${FIELD}, main, [role="dialog"]`) ?? null
    if ((await refetch()).isError) announce(title, 'assertive')
  }
  return (
    <ErrorState
      layout={layout}
      title={title}
      description={describeError?.(lastError)}
      t={t}
      onRetry={askAgain}
    />
  )
}
