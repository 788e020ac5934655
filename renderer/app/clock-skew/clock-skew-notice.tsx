/*
 * Renders the message about a wrong clock, with a close button if the caller passes a handler. It
 * keeps no state, so the caller must remove it after a dismissal.
 */
import { Info, X } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { classNames } from '@/ui/theme/class-names'
import styles from './clock-skew-notice.module.css'

/**
 * The optional handler decides about both the button and the additional style, so the two can't
 * disagree.
 */
export function ClockSkewNotice({ onDismiss }: { onDismiss?: () => void }) {
  const { t } = useTranslation()
  return (
    <div role="status" className={classNames(styles.notice, onDismiss && styles.dismissible)}>
      <Info className={styles.icon} aria-hidden />
      <p className={styles.message}>{t('clockSkewBanner.message')}</p>
      {onDismiss && (
        <IconButton
          actionIcon={X}
          variant={IconButtonVariant.Default_000}
          size="xs"
          tooltipText={t('tooltips.dismiss')}
          tooltipPlacement="left"
          onClick={onDismiss}
        />
      )}
    </div>
  )
}
