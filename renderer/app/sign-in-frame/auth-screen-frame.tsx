import type { HTMLAttributes } from 'react'
import { classNames } from '@/ui/theme/class-names'
import styles from './auth-screen-frame.module.css'

/** Fills the window and centers its content. */
export function AuthScreenFrame({ className, ...attributes }: HTMLAttributes<HTMLDivElement>) {
  return <div className={classNames(styles.frame, className)} {...attributes} />
}
