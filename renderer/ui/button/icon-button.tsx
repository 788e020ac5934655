import type { ComponentProps, ReactNode } from 'react'
import type { IconComponent, IconProps } from '../icons/icon-component'
import { classNames } from '../theme/class-names'
import { DISABLED_BUTTON_ATTRIBUTES } from './disabled-button'
import styles from './icon-button.module.css'
import { getNodeText } from './node-text'
import type { TooltipAppearance } from './tooltip-bubble'
import { useTooltip } from './use-tooltip'

export const IconButtonVariant = {
  Default_300: 'Default_300',
  Default_200: 'Default_200',
  Default_150: 'Default_150',
  Default_100: 'Default_100',
  Default_000: 'Default_000',
  Destructive_300: 'Destructive_300',
  Destructive_200: 'Destructive_200',
  Destructive_100: 'Destructive_100',
  /** Red only while hovered or focused: for buttons that are repeated in each row of a list. */
  Destructive_000: 'Destructive_000',
  Active_200: 'Active_200',
  Greyed_Out: 'Greyed_Out',
  Pulsate_Blue: 'Pulsate_Blue',
} as const
export type IconButtonVariant = (typeof IconButtonVariant)[keyof typeof IconButtonVariant]

interface IconButtonProps extends Omit<ComponentProps<'button'>, 'children'> {
  actionIcon: IconComponent
  iconProps?: IconProps
  variant?: IconButtonVariant
  size?: 'xs' | 'sm' | 'md'
  /** Content of the tooltip. It is also the accessible name of the button unless another one is set. */
  tooltipText?: ReactNode
  tooltipDisabled?: boolean
  tooltipPlacement?: TooltipAppearance['placement']
  ariaLabel?: string
  /** Accessible name as hidden text in the button, because browsers don't translate or find an `aria-label`. */
  accessibleLabel?: string
  /** Added to the accessible name where each row has the same buttons, for example the name of the caller. */
  recordName?: string | null | undefined
  isActive?: boolean
}

export function IconButton({
  actionIcon: Icon,
  iconProps,
  variant = IconButtonVariant.Default_300,
  size = 'md',
  tooltipText,
  tooltipDisabled,
  tooltipPlacement = 'top',
  ariaLabel,
  accessibleLabel,
  recordName,
  isActive,
  disabled,
  className,
  ...attributes
}: IconButtonProps) {
  const explanation = getNodeText(tooltipText)
  const action = accessibleLabel || ariaLabel || explanation
  const name = recordName ? `${action}: ${recordName}` : action
  const { trigger, bubble } = useTooltip(attributes, {
    content: tooltipText,
    disabled: disabled || tooltipDisabled,
    placement: tooltipPlacement,
    isDescription: explanation !== action,
  })
  return (
    <>
      <button
        type="button"
        {...trigger}
        className={classNames(styles.button, styles[size], styles[variant], className)}
        {...(disabled && DISABLED_BUTTON_ATTRIBUTES)}
        data-active={isActive || undefined}
        aria-label={accessibleLabel ? undefined : name}
      >
        <Icon aria-hidden {...iconProps} className={classNames(styles.icon, iconProps?.className)} />
        {accessibleLabel && <span className="visually-hidden">{name}</span>}
      </button>
      {bubble}
    </>
  )
}
