import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useAnnouncer } from '@/core/announcements/announcer'
import type { PhoneCall } from '../../../bridge/calls'
import { type CallListSnapshot, createCallListSnapshot, getCallChangeAnnouncements } from './call-changes'

interface CallAnnouncementOptions {
  /** Must keep its identity while its results stay the same. */
  isCallShown?: (call: PhoneCall) => boolean
  /** False where calls disappear because another person answered them. */
  announceUnansweredRemovals?: boolean
}

const isAlwaysShown = () => true

/** Announces changes in `calls` to screen readers. */
export function useCallAnnouncements(
  calls: readonly PhoneCall[],
  { isCallShown = isAlwaysShown, announceUnansweredRemovals = true }: CallAnnouncementOptions = {},
): void {
  const { t } = useTranslation()
  const announce = useAnnouncer()
  const snapshot = useRef<CallListSnapshot>(new Map())
  useEffect(() => {
    const previous = snapshot.current
    snapshot.current = createCallListSnapshot(calls, isCallShown)
    const texts = getCallChangeAnnouncements(previous, snapshot.current, announceUnansweredRemovals, t)
    if (texts.length > 0) announce(texts.join('. '))
  }, [calls, isCallShown, announceUnansweredRemovals, t, announce])
}
