import { useState } from 'react'
import { Text, TextVariant } from '../text/text'
import { toCssSize } from '../theme/tokens'
import { ButtonFrame, type ButtonFrameProps } from './button-frame'
import styles from './button-frame.module.css'

interface ImageIconButtonProps extends Omit<ButtonFrameProps, 'title'> {
  title?: string
  /** URL of the default image, which is shown in each state without an image of its own. */
  icon?: string
  hoverIcon?: string
  activeIcon?: string
  disabledIcon?: string
  imgWidth?: number | string
  imgHeight?: number | string
  hoveredColor?: string
  activeColor?: string
  disabledColor?: string
  textColor?: string
  textHoverColor?: string
  textActiveColor?: string
  textDisabledColor?: string
}

/** A button with an image and colors that can differ in each state. */
export function ImageIconButton({
  title,
  icon,
  hoverIcon = icon,
  activeIcon = icon,
  disabledIcon = icon,
  imgWidth = 16,
  imgHeight = 17,
  backColor = 'var(--brand-solid)',
  hoveredColor = 'var(--brand-emphasized)',
  activeColor = 'var(--brand-solid)',
  disabledColor = 'var(--border-subtle)',
  textColor = 'var(--brand-contrast)',
  textHoverColor = 'var(--brand-contrast)',
  textActiveColor = 'var(--bg-subtle)',
  textDisabledColor = 'var(--fg-muted)',
  noPadding,
  disabled = false,
  children,
  ...frame
}: ImageIconButtonProps) {
  const [isHovered, setIsHovered] = useState(false)
  const [isPressed, setIsPressed] = useState(false)
  const appearances = {
    disabled: { image: disabledIcon, fill: disabledColor, label: textDisabledColor },
    pressed: { image: activeIcon, fill: activeColor, label: textActiveColor },
    hovered: { image: hoverIcon, fill: hoveredColor, label: textHoverColor },
    rest: { image: icon, fill: backColor, label: textColor },
  }
  const appearance =
    appearances[disabled ? 'disabled' : isPressed ? 'pressed' : isHovered ? 'hovered' : 'rest']
  return (
    <ButtonFrame
      width={96}
      height={36}
      align="center"
      borderColor="transparent"
      cursor="pointer"
      {...frame}
      backColor={appearance.fill}
      noPadding={noPadding || !icon || !title}
      disabled={disabled}
      onPointerEnter={() => setIsHovered(true)}
      onPointerLeave={() => {
        setIsHovered(false)
        setIsPressed(false)
      }}
      onPointerDown={() => setIsPressed(true)}
      onPointerUp={() => setIsPressed(false)}
    >
      {children ?? (
        <>
          {appearance.image && (
            <img
              src={appearance.image}
              alt=""
              className={styles.image}
              style={{ width: toCssSize(imgWidth), height: toCssSize(imgHeight) }}
            />
          )}
          {title && <Text fontStyle={TextVariant.Small} weight={600} color={appearance.label} text={title} />}
        </>
      )}
    </ButtonFrame>
  )
}
