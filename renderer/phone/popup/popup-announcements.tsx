import { type ReactNode, useCallback } from 'react'
import { useSharedVariable } from '@/core/desktop/shared-variables'
import type { PhoneCall } from '../../../bridge/calls'
import { useCallAnnouncementListener } from '../announcements/use-call-announcement-listener'
import { useCallAnnouncements } from '../announcements/use-call-announcements'
import styles from './popup-announcements.module.css'
import { isPopupCall } from './shown-calls'

interface PopupAnnouncementsProps {
  /** Also those that have ended, which is said. */
  calls: readonly PhoneCall[]
  isUndisturbed: boolean
}

/** Speaks of the calls, and shows what could not be done: the main window that says so may be out of sight. */
export default function PopupAnnouncements({ calls, isUndisturbed }: PopupAnnouncementsProps): ReactNode {
  const [hidesRinging] = useSharedVariable('CallListHidesRinging', false)
  const isCallShown = useCallback((call: PhoneCall) => isPopupCall(call, isUndisturbed), [isUndisturbed])
  useCallAnnouncements(calls, { isCallShown, announceUnansweredRemovals: !hidesRinging })
  const failure = useCallAnnouncementListener()
  return failure && <p className={styles.failure}>{failure}</p>
}
