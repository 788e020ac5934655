import { Check, RotateCw } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { Spinner } from '@/ui/placeholder/spinner'
import styles from './refresh-button.module.css'
import type { RefreshState } from './use-refresh'

const STATE_TEXTS = {
  refreshing: 'statusPanel.refreshing',
  done: 'statusPanel.refreshed',
  failed: 'common.genericError',
} as const

interface RefreshButtonProps {
  state: RefreshState
  refresh: () => void
}

export function ReloadSessionButton({ state, refresh }: RefreshButtonProps) {
  const { t } = useTranslation()
  return (
    <div className={styles.refresh}>
      {state !== 'idle' && <span data-failed={state === 'failed' || undefined}>{t(STATE_TEXTS[state])}</span>}
      <button
        type="button"
        title={t('statusPanel.refresh')}
        aria-label={t('statusPanel.refresh')}
        aria-disabled={state === 'refreshing' || undefined}
        onClick={refresh}
      >
        {state === 'refreshing' ? (
          <Spinner size="sm" />
        ) : state === 'done' ? (
          <Check size={16} className={styles.done} aria-hidden />
        ) : (
          <RotateCw size={16} aria-hidden />
        )}
      </button>
    </div>
  )
}
