import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { Tooltip } from '@/ui/button/tooltip'
import { HealthIndicator } from './health-indicator'
import styles from './status-page-button.module.css'
import { setStatusReturnTo } from './status-return'
import { useOverallHealthLevel } from './use-health'

/** A button in the top banner that opens the status page. Shown only while there is a problem. */
export function StatusPageButton() {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { pathname, search } = useLocation()
  const button = useRef<HTMLButtonElement>(null)
  const level = useOverallHealthLevel()
  if (level !== 'degraded' && level !== 'down') return null
  return (
    <Tooltip content={t(level === 'down' ? 'statusPanel.navChipDown' : 'statusPanel.navChipDegraded')}>
      <button
        ref={button}
        type="button"
        className={styles.chip}
        aria-label={t('statusPanel.navChipAria')}
        onClick={() => {
          setStatusReturnTo(pathname + search, button.current)
          navigate(AppRoute.STATUS)
        }}
      >
        <HealthIndicator level={level} />
      </button>
    </Tooltip>
  )
}
