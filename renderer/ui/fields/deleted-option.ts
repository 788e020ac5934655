import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import type { QueryContentProps } from '@/ui/placeholder/query-content'
import type { FormBinding } from './form-fields'

type Id = number | string

/** The list of records that a field offers, as `useQuery` returns it. */
export type RecordOptionsQueryResult<Entry> = QueryContentProps<readonly Entry[]>['query'] & {
  isFetching?: boolean
  isFetchedAfterMount?: boolean
}

/** The query state of a list that is part of the app and needs no request. */
export const LOADED_QUERY_STATE = {
  error: null,
  errorUpdateCount: 0,
  refetch: () => Promise.resolve({ isError: false }),
}

interface DeletedOptionErrorOptions<Name extends string, Key extends Id> {
  form: FormBinding<Record<Name, NoInfer<Key> | null>>
  name: Name
  /** All records that the user can select. */
  options: RecordOptionsQueryResult<{ id: Key }>
  required?: boolean
  /** Whether the value can be an existing record that is not in the list. */
  isListPartial?: boolean
}

/** Returns the error of a field whose record no longer exists, and reports it to the form. */
export function useDeletedOptionError<Name extends string, Key extends Id>({
  form: { values, reportDeletedOption },
  name,
  options: { data, error, refetch, isFetching = false, isFetchedAfterMount = true },
  required = false,
  isListPartial = false,
}: DeletedOptionErrorOptions<Name, Key>): string | undefined {
  const { t } = useTranslation()
  const value = values[name]
  const isMissing =
    value !== null && data !== undefined && !isListPartial && !data.some(({ id }) => id === value)
  // A cached list may be older than the record.
  const isOutdated = isMissing && !isFetchedAfterMount
  useEffect(() => {
    if (isOutdated && !isFetching) refetch()
  }, [isOutdated, isFetching, refetch])
  const isDeleted = isMissing && !isOutdated && !error
  useEffect(() => {
    reportDeletedOption?.(name, isDeleted ? { value, isRequired: required } : undefined)
  }, [reportDeletedOption, name, isDeleted, value, required])
  if (!isDeleted) return undefined
  return t(required ? 'form.deletedRequiredChoice' : 'form.deletedChoice')
}
