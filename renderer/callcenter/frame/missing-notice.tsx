import { useTranslation } from 'react-i18next'
import { ErrorState } from '@/ui/placeholder/error-state'
import { askAgain } from './ask-again'

interface MissingNoticeProps {
  query: {
    data: unknown
    isError: boolean
    errorUpdateCount: number
    refetch: () => Promise<{ isError: boolean }>
  }
}

/** Above a screen that can be read although something of it has not come, or is no longer live. */
export function MissingNotice({ query }: MissingNoticeProps) {
  const { t } = useTranslation()
  const { data, isError, errorUpdateCount, refetch } = query
  // While a question without any answer is asked again it has no error, but the last one still stands.
  if (!isError && (data !== undefined || errorUpdateCount === 0)) return null
  const title = t('common.genericError')
  const ask = async () => !(await refetch()).isError
  return <ErrorState layout="alert" title={title} t={t} onRetry={() => askAgain(ask, title)} />
}
