// What stands in place of a list without entries.
import { useTranslation } from 'react-i18next'

interface Asked {
  data: readonly unknown[] | undefined
  isError: boolean
  errorUpdateCount: number
}

/** Only the service can say that there are none, and each time only for now. */
export function findAbsence({ data, isError, errorUpdateCount }: Asked) {
  if (data && data.length > 0) return undefined
  // While a question without any answer is asked again it has no error, but the last one still stands.
  if (isError || (!data && errorUpdateCount > 0)) return 'failed'
  return data ? 'none' : 'loading'
}

export function useAbsence(asked: Asked, words: { loading: string; none: string }): string | undefined {
  const { t } = useTranslation()
  const absence = findAbsence(asked)
  return absence && { ...words, failed: t('common.genericError') }[absence]
}
