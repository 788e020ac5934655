import type { ReactNode } from 'react'
import { stopSecondClickPropagation } from '@/core/page/second-click'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import type { IconComponent } from '@/ui/icons/icon-component'
import styles from './quick-dial-row.module.css'

interface QuickDialRowProps {
  /** Shows the presence. */
  mark?: ReactNode
  /** Shown in front of the name. */
  badge?: ReactNode
  name: string
  detail?: ReactNode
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
        // After the first click the button may do the opposite. The second click of a double click would retrieve the
        // call that was just parked.
        onClickCapture={stopSecondClickPropagation}
      >
        {children}
      </div>
    </div>
  )
}

interface RowActionProps {
  icon: IconComponent
  /** The action alone. `ariaLabel` also contains the name. */
  tooltip: string
  ariaLabel: string
  /** Whether this is a secondary action. */
  isMinor?: boolean
  disabled?: boolean
  onClick: () => void
}

export function QuickDialIconButton({ icon, tooltip, isMinor = false, ...button }: RowActionProps) {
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
