import { type ReactNode, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { announce } from '@/core/announcements/announcer'
import { isNotFoundError, readServiceErrorMessage } from '@/core/cache/failures'
import { ErrorState } from './error-state'
import { LoadingState } from './loading-state'
import type { PlaceholderPlacement } from './placeholder'

const FIELD = '[data-scope="field"][data-part="root"]'

export interface QueryContentProps<Data> {
  /** The result of `useQuery` or `useInfiniteQuery`. */
  query: {
    data: Data | undefined
    error: unknown
    errorUpdateCount: number
    /** Whether the data belongs to the previous search. */
    isPlaceholderData?: boolean
    refetch: () => Promise<{ isError: boolean }>
  }
  /** Shown if the service reports that the record no longer exists. */
  notFound?: ReactNode
  /** `alert` is meant for a single field of a form. */
  layout?: PlaceholderPlacement
  /** Replaces the default loading state. */
  loading?: ReactNode
  /** Replaces the default title of the error. */
  errorTitle?: string
  /** Returns the text below the title of the error. The default is the message of the service, if it sends one. */
  getErrorDescription?: (error: unknown) => string | undefined
  children: (data: Data) => ReactNode
}

/** Renders its children once the data has loaded. Until then, it shows a loading or error state, not an empty list. */
export function QueryContent<Data>({
  query,
  notFound,
  layout = 'centered',
  loading = layout === 'alert' ? <LoadingState layout="alert" size="sm" /> : <LoadingState />,
  errorTitle,
  getErrorDescription = readServiceErrorMessage,
  children,
}: QueryContentProps<Data>) {
  const { t } = useTranslation()
  const { data, error, errorUpdateCount, isPlaceholderData, refetch } = query
  const title = errorTitle ?? t('common.genericError')
  // A new request resets the error of the query, but the error must stay visible until the response.
  const hasData = data !== undefined && !(isPlaceholderData && errorUpdateCount > 0)
  const [lastError, setLastError] = useState(error)
  if (error && error !== lastError) setLastError(error)

  const focusContainer = useRef<HTMLElement>(null)
  // The "Try again" button has unmounted, so the focus moves to its field, or to the page or dialog that contained it.
  useEffect(() => {
    if (!hasData || document.activeElement !== document.body) return
    const isField = focusContainer.current?.matches(FIELD)
    const target = isField
      ? focusContainer.current?.querySelector<HTMLElement>('input, button')
      : focusContainer.current
    target?.focus()
  }, [hasData])

  // The cached data may belong to a record that has been deleted since.
  if (hasData && !(notFound && isNotFoundError(error))) return children(data)
  // `errorUpdateCount` does not count the errors of a query's `select`.
  if (errorUpdateCount === 0 && !error) return loading
  if (notFound && isNotFoundError(lastError)) return notFound
  const retry = async () => {
    focusContainer.current =
      document.activeElement?.closest<HTMLElement>(`${FIELD}, main, [role="dialog"]`) ?? null
    if ((await refetch()).isError) announce(title, 'assertive')
  }
  return (
    <ErrorState layout={layout} title={title} description={getErrorDescription(lastError)} onRetry={retry} />
  )
}
