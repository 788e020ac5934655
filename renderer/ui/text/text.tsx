import type { CSSProperties, ElementType, HTMLAttributes, ReactNode } from 'react'
import { classNames } from '../theme/class-names'
import styles from './text.module.css'

/** The text styles of the app. Each one is a class in `text.module.css`. */
export const TextVariant = {
  SuperTiny: 'superTiny',
  ExTiny: 'exTiny',
  Tiny: 'tiny',
  Btiny: 'btiny',
  TinySmall: 'tinySmall',
  BTinySmall: 'bTinySmall',
  Small: 'small',
  bSmall: 'bSmall',
  Button: 'button',
  ButtonBold: 'buttonBold',
  Normal: 'normal',
  Medium: 'medium',
  MediumBold: 'mediumBold',
  Large: 'large',
  ExLarge: 'exLarge',
  SuperLarge: 'superLarge',
} as const
export type TextVariant = (typeof TextVariant)[keyof typeof TextVariant]

interface TextProps extends Omit<HTMLAttributes<HTMLElement>, 'color'> {
  fontStyle?: TextVariant
  /** The content. It takes precedence over `children`. */
  text?: ReactNode
  color?: string
  align?: CSSProperties['textAlign']
  weight?: CSSProperties['fontWeight']
  width?: CSSProperties['width']
  selectionDisabled?: boolean
  as?: ElementType
}

export function Text({
  fontStyle,
  text,
  color,
  align,
  weight,
  width,
  selectionDisabled,
  as: Element = 'p',
  className,
  style,
  children,
  ...attributes
}: TextProps) {
  return (
    <Element
      className={classNames(
        styles.text,
        styles[fontStyle ?? 'default'],
        selectionDisabled && styles.unselectable,
        className,
      )}
      style={{ color, textAlign: align, fontWeight: weight, width, ...style }}
      {...attributes}
    >
      {text ?? children}
    </Element>
  )
}
