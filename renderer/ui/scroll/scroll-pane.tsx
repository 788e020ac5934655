import type { ComponentProps } from 'react'
import { classNames } from '../theme/class-names'
import styles from './scroll-pane.module.css'

/** Fills its parent's height and scrolls what does not fit. */
export function ScrollPane({ className, ...attributes }: ComponentProps<'div'>) {
  return <div {...attributes} className={classNames(styles.pane, className)} />
}
