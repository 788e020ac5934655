import { type ComponentProps, useEffect, useRef } from 'react'
import { classNames } from '../theme/class-names'
import styles from './scroll-container.module.css'

interface ScrollContainerProps extends ComponentProps<'div'> {
  scrollbarOptions?: { showOnHoverOnly?: boolean; hidden?: boolean }
  /** The container scrolls to this offset whenever the value changes, except to 0. */
  scrollTop?: number
}

export function ScrollContainer({
  scrollbarOptions,
  scrollTop,
  className,
  children,
  ...attributes
}: ScrollContainerProps) {
  const content = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const box = content.current?.parentElement
    if (box && scrollTop) box.scrollTop = scrollTop
  }, [scrollTop])
  return (
    <div
      {...attributes}
      className={classNames(
        styles.container,
        scrollbarOptions?.showOnHoverOnly && styles.hoverOnly,
        scrollbarOptions?.hidden && styles.hidden,
        className,
      )}
    >
      <div ref={content} className={styles.content}>
        {children}
      </div>
    </div>
  )
}
