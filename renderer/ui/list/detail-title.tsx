import { type ReactNode, useId } from 'react'
import styles from './detail-title.module.css'
import { useRecordHeadingFocus } from './open-record'

interface DetailTitleProps {
  title: ReactNode
  /** The line below the title, such as the date, the sender or the mailbox. */
  children?: ReactNode
}

/** The title of a record, inside a `DetailHeader`. */
export function DetailTitle({ title, children }: DetailTitleProps) {
  const heading = useRecordHeadingFocus()
  const id = useId()
  return (
    <div className={styles.title}>
      <h2 ref={heading} tabIndex={-1} aria-describedby={children ? id : undefined}>
        {title}
      </h2>
      {children && <p id={id}>{children}</p>}
    </div>
  )
}
