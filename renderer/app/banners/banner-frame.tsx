import type { ComponentProps, ReactNode } from 'react'
import type { IconComponent } from '@/ui/icons/icon-component'
import { classNames } from '@/ui/theme/class-names'
import styles from './banner-frame.module.css'

interface BannerFrameProps extends ComponentProps<'section'> {
  palette: 'brand' | 'blue' | 'green' | 'orange' | 'red'
  icon: IconComponent
  /** Buttons after the message. They wrap below it if both don't fit. */
  actions: ReactNode
}

/** The layout of a banner: an icon, a message and buttons, in the colors of `palette`. */
export function BannerFrame({
  palette,
  icon: Icon,
  actions,
  className,
  children,
  ...attributes
}: BannerFrameProps) {
  return (
    <section {...attributes} className={classNames(styles.banner, className)} data-color-palette={palette}>
      <Icon className={styles.icon} aria-hidden />
      <div className={styles.message}>{children}</div>
      <div className={styles.actions}>{actions}</div>
    </section>
  )
}
