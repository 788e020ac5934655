/*
 * Renders an icon button that starts or ends a call, depending on `variant`. It has no behavior of
 * its own: the parent passes `onClick` and other button attributes, which are handed on to the
 * element.
 */
import { Phone, PhoneOff } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { DISABLED_BUTTON_ATTRIBUTES } from '@/ui/button/disabled-button'
import { classNames } from '@/ui/theme/class-names'
import styles from './call-button.module.css'

/**
 * The values are also the keys of `APPEARANCES` and the names of CSS classes, so a new variant
 * needs an entry in both.
 */
export const CallButtonVariant = {
  Start: 'start',
  Stop: 'stop',
} as const
export type CallButtonVariant = (typeof CallButtonVariant)[keyof typeof CallButtonVariant]

const APPEARANCES = {
  start: { textKey: 'callButton.startCall', Icon: Phone },
  stop: { textKey: 'callButton.endCall', Icon: PhoneOff },
} as const

/**
 * `children` is excluded because the icon is the only content.
 */
interface CallButtonProps extends Omit<ComponentProps<'button'>, 'children'> {
  variant: CallButtonVariant
}

/** A round button that fills its container. */
export function CallButton({ variant, disabled, className, ...attributes }: CallButtonProps) {
  // The label and the disabled attributes come after the parent's attributes and therefore win.
  // `disabled` is taken out, so that `DISABLED_BUTTON_ATTRIBUTES` can replace it.
  const { t } = useTranslation()
  const { textKey, Icon } = APPEARANCES[variant]
  return (
    <button
      type="button"
      {...attributes}
      className={classNames(styles.button, styles[variant], className)}
      aria-label={t(textKey)}
      {...(disabled && DISABLED_BUTTON_ATTRIBUTES)}
    >
      <Icon size={26} aria-hidden />
    </button>
  )
}
