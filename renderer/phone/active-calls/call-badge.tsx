import { useTranslation } from 'react-i18next'
import { useElapsedTime } from '@/core/page/elapsed-time'
import { isCallUnanswered } from '@/core/settings/call-status'
import { Tooltip } from '@/ui/button/tooltip'
import { classNames } from '@/ui/theme/class-names'
import type { PhoneCall } from '../../../bridge/calls'
import { useIsPbxConnected } from '../use-is-pbx-connected'
import styles from './call-badge.module.css'
import { getCallCardStatusText, getCallCardVariant } from './call-status-text'

interface CallBadgeProps {
  call: Pick<PhoneCall, 'callSource' | 'status' | 'isOnHold' | 'answeredAt' | 'isAwaitingMedia'>
  /** Name or number of the remote party. */
  party: string
  /** Whether the badge stands for the whole card. It is a button with the full status as its label then. */
  isCollapsed: boolean
  onPress: () => void
}

/** Shows the status and the duration of a call. */
export function CallStatusBadge({ call, party, isCollapsed, onPress }: CallBadgeProps) {
  const { t } = useTranslation()
  const isLineUp = useIsPbxConnected()
  const { short, full } = getCallCardStatusText(call, isLineUp, useElapsedTime(call.answeredAt), t)
  const look = classNames(
    styles.badge,
    styles[getCallCardVariant(isCallUnanswered(call.status), call.isOnHold)],
  )
  if (!isCollapsed) return <span className={look}>{full}</span>
  return (
    <Tooltip content={`${party}, ${full}`} placement="right" isDescription={false}>
      <button
        type="button"
        className={classNames(look, styles.collapsed)}
        aria-label={`${party}, ${full}`}
        onClick={onPress}
      >
        {short}
      </button>
    </Tooltip>
  )
}
