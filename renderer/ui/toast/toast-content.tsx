import { Check, CircleAlert, Info } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { ToastDisposition } from '@/core/events/process-updated'
import { CloseButton, CloseButtonVariant } from '../button/close-button'
import type { IconComponent } from '../icons/icon-component'
import { classNames } from '../theme/class-names'
import styles from './toast-content.module.css'

const VARIANTS: Record<ToastDisposition, { icon?: IconComponent; className?: string | undefined }> = {
  [ToastDisposition.Success]: { icon: Check, className: styles.success },
  [ToastDisposition.Error]: { icon: CircleAlert, className: styles.error },
  [ToastDisposition.Warning]: { icon: CircleAlert, className: styles.warning },
  [ToastDisposition.Info]: { icon: Info },
  [ToastDisposition.Loading]: {},
}

interface ToastContentProps extends Omit<ComponentProps<'div'>, 'title'> {
  status: ToastDisposition
  title?: ReactNode
  description?: ReactNode
  showCloseButton?: boolean | undefined
  closeOnClick?: boolean
  onClose?: () => void
}

/** The colored box of a toast. Pages also use it for warnings. */
export function ToastContent({
  status,
  title,
  description,
  showCloseButton,
  closeOnClick,
  onClose,
  className,
  children,
  ...attributes
}: ToastContentProps) {
  const { t } = useTranslation()
  const { icon: Icon, className: variantClass } = VARIANTS[status]
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: a shortcut for the pointer; the toast also closes by itself and on Escape
    <div
      {...attributes}
      className={classNames(styles.card, variantClass, closeOnClick && styles.clickable, className)}
      onClick={closeOnClick ? onClose : undefined}
    >
      {Icon ? <Icon className={styles.icon} aria-hidden /> : <span className={styles.spinner} />}
      <div className={styles.texts}>
        {title && <div className={styles.title}>{title}</div>}
        {description && <div className={styles.description}>{description}</div>}
        {children}
      </div>
      {showCloseButton && (
        <CloseButton
          variant={CloseButtonVariant.AlertWindow}
          size="sm"
          className={styles.close}
          aria-label={t('voicemail.tooltip.close')}
          onClick={onClose}
        />
      )}
    </div>
  )
}
