import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { CALL_POLL_INTERVAL_SECONDS } from '../records/hotel-calls'

/**
 * Counts down the seconds to the next refetch. A separate component, so that only this text re-renders every second.
 */
export function RefreshCountdown() {
  const { t } = useTranslation()
  const [seconds, setSeconds] = useState(CALL_POLL_INTERVAL_SECONDS)
  useEffect(() => {
    const countDown = () => setSeconds(now => (now > 1 ? now - 1 : CALL_POLL_INTERVAL_SECONDS))
    const timer = setInterval(countDown, 1000)
    return () => clearInterval(timer)
  }, [])
  return <span>{t('hotels.dashboard.refreshingIn', { seconds })}</span>
}
