import type { ComponentProps, ReactNode, Ref } from 'react'
import type { IconComponent, IconProps } from '../icons/icon-component'
import { classNames } from '../theme/class-names'
import styles from './text-button.module.css'

export const TextButtonVariant = {
  Gray_900: 'Gray_900',
  Gray_1300: 'Gray_1300',
  Info: 'Info',
} as const
export type TextButtonVariant = (typeof TextButtonVariant)[keyof typeof TextButtonVariant]

export interface TextButtonProps {
  children?: ReactNode
  onLinkClick?: ComponentProps<'button'>['onClick']
  hoverChanged?: (isHovered: boolean) => void
  leftIcon?: IconComponent | undefined
  leftIconProps?: IconProps
  rightIcon?: IconComponent | undefined
  rightIconProps?: IconProps
  iconSize?: string
  iconStrokeWidth?: number | string
  variant?: TextButtonVariant
  textButtonProps?: ComponentProps<'button'>
  ref?: Ref<HTMLButtonElement>
}

/** A button that looks like a link. */
export function TextButton({
  children,
  onLinkClick,
  hoverChanged,
  leftIcon,
  leftIconProps,
  rightIcon,
  rightIconProps,
  iconSize = '1rem',
  iconStrokeWidth = 2,
  variant,
  textButtonProps,
  ref,
}: TextButtonProps) {
  const renderIcon = (Icon: IconComponent | undefined, iconProps: IconProps | undefined) =>
    Icon && (
      <Icon width={iconSize} height={iconSize} strokeWidth={iconStrokeWidth} aria-hidden {...iconProps} />
    )
  return (
    <button
      type="button"
      ref={ref}
      onClick={onLinkClick}
      {...textButtonProps}
      className={classNames(styles.button, variant && styles[variant], textButtonProps?.className)}
    >
      {renderIcon(leftIcon, leftIconProps)}
      <span onPointerEnter={() => hoverChanged?.(true)} onPointerLeave={() => hoverChanged?.(false)}>
        {children}
      </span>
      {renderIcon(rightIcon, rightIconProps)}
    </button>
  )
}
