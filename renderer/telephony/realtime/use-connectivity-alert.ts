import { useEffect } from 'react'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { playSoundDebounced, preloadSound, runDebounced } from '@/core/page/short-sounds'
import { useLogger } from '@/core/session/use-logger'
import CONNECTED_SOUND_URL from '../../../assets/connected.wav'
import DISCONNECTED_SOUND_URL from '../../../assets/disconnected.wav'
import { useOnlineStatus } from './connection-status'

interface ConnectivityAlertOptions {
  playConnectionChangeSound?: boolean
  reportAnalytics?: boolean
}

/**
 * Returns whether the browser is online. By default, each change is tracked in analytics and announced with a sound,
 * once for all components that use this hook.
 */
export function useConnectivityAlert({
  playConnectionChangeSound = true,
  reportAnalytics = true,
}: ConnectivityAlertOptions = {}): boolean {
  const { logger } = useLogger('useConnectivityAlert')

  useEffect(() => {
    preloadSound(CONNECTED_SOUND_URL)
    preloadSound(DISCONNECTED_SOUND_URL)
  }, [])

  useEffect(() => {
    const report = (event: WebPhoneAnalyticsEvent, soundUrl: string) => {
      if (reportAnalytics) runDebounced(() => telemetry.track(AnalyticsNamespace.WEB_PHONE, event))
      if (playConnectionChangeSound) playSoundDebounced(soundUrl)
    }
    const onOnline = () => {
      logger.info('network connected')
      report(WebPhoneAnalyticsEvent.NetworkConnected, CONNECTED_SOUND_URL)
    }
    const onOffline = () => {
      logger.warn('network disconnected')
      report(WebPhoneAnalyticsEvent.NetworkDisconnected, DISCONNECTED_SOUND_URL)
    }
    window.addEventListener('online', onOnline)
    window.addEventListener('offline', onOffline)
    return () => {
      window.removeEventListener('online', onOnline)
      window.removeEventListener('offline', onOffline)
    }
  }, [logger, playConnectionChangeSound, reportAnalytics])

  return useOnlineStatus()
}
