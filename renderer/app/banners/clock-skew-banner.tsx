import { useAtomValue } from 'jotai'
import { useLayoutEffect } from 'react'
import { useLocalStorageState } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredObjectParser, parseStoredString } from '@/core/storage/stored-value-parsers'
import { hasCallsAtom } from '@/telephony/calls/call-list'
import { ClockSkewNotice } from '../clock-skew/clock-skew-notice'
import { useClockSkew } from '../clock-skew/use-clock-skew'
import type { SystemBannerProps } from './banner-slots'
import { DAY_MS, useIsBannerDismissed } from './dismissal'

interface Dismissal {
  /** ISO 8601. */
  lastDismissedDate?: string
}

const DISMISSAL_DURATION_MS = 8 * DAY_MS

const parseDismissal = createStoredObjectParser<Dismissal>({}, { lastDismissedDate: parseStoredString })

/** Warns about a wrong clock, except during calls and for eight days after it was dismissed. */
export function ClockSkewBanner({ onShowCallback }: SystemBannerProps) {
  const { isClockSkewed } = useClockSkew()
  const hasCalls = useAtomValue(hasCallsAtom)
  const [{ lastDismissedDate }, storeDismissal] = useLocalStorageState(
    StorageKey.ClockSkewBanner,
    {},
    parseDismissal,
  )
  const isDismissed = useIsBannerDismissed(lastDismissedDate, DISMISSAL_DURATION_MS)
  const isShown = isClockSkewed && !hasCalls && !isDismissed
  // An effect after the paint would let the page move up and down again when a call ends.
  useLayoutEffect(() => onShowCallback(isShown), [isShown, onShowCallback])
  return (
    isShown && (
      <ClockSkewNotice onDismiss={() => storeDismissal({ lastDismissedDate: new Date().toISOString() })} />
    )
  )
}
