import type { ReactNode } from 'react'
import { ignoreSecondClick } from '@/core/page/second-click'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import type { IconComponent } from '@/ui/icons/icon-component'
import styles from './quick-dial-row.module.css'

interface QuickDialRowProps {
  /** Whether it is free. */
  mark?: ReactNode
  /** In front of the name. */
  badge?: ReactNode
  name: string
  detail?: ReactNode
  /** The buttons. */
  children: ReactNode
}

export function QuickDialRow({ mark, badge, name, detail, children }: QuickDialRowProps) {
  return (
    <div className={styles.row}>
      {mark}
      <div className={styles.texts}>
        <p className={styles.line}>
          {badge}
          <span className={styles.name}>{name}</span>
        </p>
        {detail && <p className={styles.detail}>{detail}</p>}
      </div>
      <div
        className={styles.actions}
        // By the second half of a double click the button may do the opposite: whoever was parked would be fetched.
        onClickCapture={ignoreSecondClick}
      >
        {children}
      </div>
    </div>
  )
}

interface RowActionProps {
  icon: IconComponent
  /** What it does; `ariaLabel` says also with whom. */
  tooltip: string
  ariaLabel: string
  /** It is not what the row is for. */
  isMinor?: boolean
  disabled?: boolean
  onClick: () => void
}

export function RowAction({ icon, tooltip, isMinor = false, ...button }: RowActionProps) {
  return (
    <IconButton
      {...button}
      size="sm"
      variant={isMinor ? IconButtonVariant.Default_100 : IconButtonVariant.Default_300}
      actionIcon={icon}
      tooltipText={tooltip}
    />
  )
}
