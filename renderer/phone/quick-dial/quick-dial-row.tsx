import { useAtomValue } from 'jotai'
import type { ReactNode } from 'react'
import { UNDONE_BY_SECOND_CLICK } from '@/core/page/accidental-clicks'
import { activeCallUuidAtom } from '@/telephony/calls/call-list'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import type { IconComponent } from '@/ui/icons/icon-component'
import { useCallButtonGuard } from '../call-button-guard'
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
      <div className={styles.actions}>{children}</div>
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
  // When a call is parked in a lot, the button for parking becomes the one for picking up.
  const buttonGuard = useCallButtonGuard(`${useAtomValue(activeCallUuidAtom)} ${tooltip}`)
  return (
    <IconButton
      {...button}
      ref={buttonGuard}
      size="sm"
      variant={isMinor ? IconButtonVariant.Default_100 : IconButtonVariant.Default_300}
      actionIcon={icon}
      tooltipText={tooltip}
      {...UNDONE_BY_SECOND_CLICK}
    />
  )
}
