import type { ComponentProps } from 'react'
import { classNames } from '../theme/class-names'
import styles from './scroll-pane.module.css'

/** Fills the height of its parent, and scrolls content that doesn't fit. */
export function ScrollPane({ className, ...attributes }: ComponentProps<'div'>) {
  return <div {...attributes} className={classNames(styles.pane, className)} />
}
