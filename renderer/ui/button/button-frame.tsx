import type { ComponentProps, CSSProperties } from 'react'
import { classNames } from '../theme/class-names'
import styles from './button-frame.module.css'
import { DISABLED_BUTTON_ATTRIBUTES } from './disabled-button'

export interface ButtonFrameProps extends ComponentProps<'button'> {
  width?: CSSProperties['width']
  height?: CSSProperties['height']
  /** Horizontal alignment of the content. */
  align?: CSSProperties['justifyContent']
  backColor?: string
  borderColor?: string
  borderWidth?: CSSProperties['borderWidth']
  borderRadius?: CSSProperties['borderRadius']
  cursor?: CSSProperties['cursor']
  noPadding?: boolean | undefined
}

/** A button whose size and colors are set by its props. */
export function ButtonFrame({
  width,
  height,
  align,
  backColor,
  borderColor,
  borderWidth,
  borderRadius,
  cursor,
  noPadding,
  disabled,
  className,
  style,
  ...attributes
}: ButtonFrameProps) {
  return (
    <button
      type="button"
      {...attributes}
      {...(disabled && DISABLED_BUTTON_ATTRIBUTES)}
      className={classNames(styles.frame, noPadding && styles.noPadding, className)}
      style={{
        width,
        height,
        justifyContent: align,
        background: backColor,
        borderColor,
        borderWidth,
        borderRadius,
        cursor: disabled ? 'default' : cursor,
        ...style,
      }}
    />
  )
}
