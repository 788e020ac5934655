import { type ComponentProps, type PointerEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import { IconButton } from '../button/icon-button'
import { Popup } from './popup'
import styles from './preview-button.module.css'

/** A pointer that only passes by asks the service nothing. */
const OPEN_AFTER_MS = 150
/** Long enough to reach the preview. */
const CLOSE_AFTER_MS = 100

interface PreviewButtonProps extends ComponentProps<typeof IconButton> {
  /** Drawn while it shows, and not before. */
  preview: ReactNode
}

/** An icon that leads to something, and shows what it is while the pointer rests on it. */
export function PreviewButton({ preview, ...button }: PreviewButtonProps) {
  const anchor = useRef<HTMLButtonElement>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const [isOpen, setIsOpen] = useState(false)
  useEffect(() => () => clearTimeout(timer.current), [])
  const follow = {
    onPointerEnter: ({ pointerType }: PointerEvent) => {
      clearTimeout(timer.current)
      if (pointerType !== 'touch') timer.current = setTimeout(() => setIsOpen(true), OPEN_AFTER_MS)
    },
    onPointerLeave: () => {
      clearTimeout(timer.current)
      timer.current = setTimeout(() => setIsOpen(false), CLOSE_AFTER_MS)
    },
  }
  return (
    <>
      <IconButton {...button} {...follow} ref={anchor} tooltipDisabled={isOpen} />
      {isOpen && (
        <Popup anchorRef={anchor} width="25rem" className={styles.preview} onClose={() => setIsOpen(false)}>
          <div {...follow}>{preview}</div>
        </Popup>
      )}
    </>
  )
}
