import { useTranslation } from 'react-i18next'
import { UNDONE_BY_SECOND_CLICK } from '@/core/page/accidental-clicks'
import { useElapsedTime } from '@/core/page/elapsed-time'
import { isCallUnanswered } from '@/core/settings/call-status'
import { Tooltip } from '@/ui/button/tooltip'
import { classNames } from '@/ui/theme/class-names'
import type { PhoneCall } from '../../../bridge/calls'
import { useIsPbxConnected } from '../use-is-pbx-connected'
import styles from './call-badge.module.css'
import { getCallCardStatusTexts, getCallCardVariant } from './call-status-text'

interface CallBadgeProps {
  call: Pick<PhoneCall, 'callSource' | 'status' | 'isOnHold' | 'answeredAt' | 'isAwaitingMedia'>
  /** Name or number of the remote party. */
  party: string
  /** Whether the badge replaces the whole card. It is then a button with the full status as its label. */
  isCollapsed: boolean
  onClick: () => void
}

/** Shows the status and the duration of a call. */
export function CallStatusBadge({ call, party, isCollapsed, onClick }: CallBadgeProps) {
  const { t } = useTranslation()
  const isPbxConnected = useIsPbxConnected()
  const { short, full } = getCallCardStatusTexts(call, isPbxConnected, useElapsedTime(call.answeredAt), t)
  const badgeClass = classNames(
    styles.badge,
    styles[getCallCardVariant(isCallUnanswered(call.status), call.isOnHold)],
  )
  if (!isCollapsed) return <span className={badgeClass}>{full}</span>
  return (
    <Tooltip content={`${party}, ${full}`} placement="right" isDescription={false}>
      <button
        type="button"
        className={classNames(badgeClass, styles.collapsed)}
        aria-label={`${party}, ${full}`}
        {...UNDONE_BY_SECOND_CLICK}
        onClick={onClick}
      >
        {short}
      </button>
    </Tooltip>
  )
}
