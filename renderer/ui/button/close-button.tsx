import { X } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { classNames } from '../theme/class-names'
import styles from './close-button.module.css'

export const CloseButtonVariant = {
  Primary: 'brand.fg',
  /** For cards with a colored background. */
  AlertWindow: 'alertWindow',
} as const
export type CloseButtonVariant = (typeof CloseButtonVariant)[keyof typeof CloseButtonVariant]

interface CloseButtonProps extends Omit<ComponentProps<'button'>, 'children'> {
  variant?: CloseButtonVariant
  size?: 'sm' | 'md'
}

export function CloseButton({
  variant = CloseButtonVariant.Primary,
  size = 'md',
  className,
  ...attributes
}: CloseButtonProps) {
  const { t } = useTranslation()
  return (
    <button
      type="button"
      aria-label={t('global.close')}
      {...attributes}
      className={classNames(
        styles.close,
        styles[size],
        variant === CloseButtonVariant.AlertWindow && styles.onColor,
        className,
      )}
    >
      <X size={16} aria-hidden />
    </button>
  )
}
