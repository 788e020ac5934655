import { useAtomValue } from 'jotai'
import { useEffect, useState } from 'react'
import { useLocalStorageState } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { hasCallsAtom } from '@/telephony/calls/call-list'
import { ClockSkewNotice } from '../clock-skew/clock-skew-notice'
import { useClockSkew } from '../clock-skew/use-clock-skew'
import type { SystemBannerProps } from './banner-slots'

const PUT_OFF_MS = 8 * 24 * 60 * 60_000

/** Warns of a wrong clock, though not whoever is on the phone or has put it off. */
export function ClockSkewBanner({ onShowCallback }: SystemBannerProps) {
  const { isClockSkewed } = useClockSkew()
  const hasCalls = useAtomValue(hasCallsAtom)
  const [{ lastDismissedDate }, keepDismissal] = useLocalStorageState<{ lastDismissedDate?: string }>(
    StorageKey.ClockSkewBanner,
    {},
  )
  const isPutOff = useIsBefore(lastDismissedDate ? Date.parse(lastDismissedDate) + PUT_OFF_MS : 0)
  const isShown = isClockSkewed && !hasCalls && !isPutOff
  useEffect(() => onShowCallback(isShown), [isShown, onShowCallback])
  return (
    isShown && (
      <ClockSkewNotice onDismiss={() => keepDismissal({ lastDismissedDate: new Date().toISOString() })} />
    )
  )
}

/** Whether that moment is still to come. */
function useIsBefore(moment: number): boolean {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    const wait = moment - Date.now()
    if (!(wait > 0)) return
    const timer = setTimeout(() => setNow(moment), wait)
    return () => clearTimeout(timer)
  }, [moment])
  return now < moment
}
