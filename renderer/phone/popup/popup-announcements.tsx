import { type ReactNode, useCallback } from 'react'
import { useSharedVariable } from '@/core/desktop/shared-variables'
import type { PhoneCall } from '../../../bridge/calls'
import { useCallAnnouncementListener } from '../announcements/use-call-announcement-listener'
import { useCallAnnouncements } from '../announcements/use-call-announcements'
import styles from './popup-announcements.module.css'
import { isCallAnnouncedInPopup } from './popup-calls'

interface PopupAnnouncementsProps {
  /** Includes ended calls, so that their end is announced. */
  calls: readonly PhoneCall[]
  isDoNotDisturb: boolean
}

/** Announces changes of the calls, and shows errors from the main window, which may be hidden. */
export default function LoadedPopupCallAnnouncements({
  calls,
  isDoNotDisturb,
}: PopupAnnouncementsProps): ReactNode {
  const [hidesRinging] = useSharedVariable('CallListHidesRinging', false)
  const isCallShown = useCallback(
    (call: PhoneCall) => isCallAnnouncedInPopup(call, isDoNotDisturb),
    [isDoNotDisturb],
  )
  useCallAnnouncements(calls, { isCallShown, announceUnansweredRemovals: !hidesRinging })
  const failure = useCallAnnouncementListener()
  return failure && <p className={styles.failure}>{failure}</p>
}
