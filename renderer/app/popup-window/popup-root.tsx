import { lazy, Suspense } from 'react'
import { AnnouncerRegion } from '@/core/announcements/announcer-region'
import { runWhenIdle } from '@/core/platform/idle'
import { PopupPage } from '@/phone/popup-page'
import { usePartnerBranding } from '@/ui/branding/use-partner-branding'
import { AppThemeProvider } from '@/ui/theme/app-theme-provider'
import { ColorModeSync } from '../start/color-mode-sync'
import { useDeveloperKeySequences } from '../start/developer-key-sequences'
import { StartingScreen } from '../start/starting-screen'
import { useApplyLanguage } from '../start/use-language'

// Loaded later, because incoming calls must not wait for the service client in this script. If loading fails, the popup
// works without these tasks.
const BackgroundTasks = lazy(async () => {
  await new Promise<void>(runWhenIdle)
  return import('./popup-background-tasks').catch(() => ({ default: () => null }))
})

/** The root component of the popup. It has only one screen, so it needs no router. */
export function PopupRoot() {
  useDeveloperKeySequences()
  const isReady = useApplyLanguage()
  const { theme } = usePartnerBranding()
  return (
    <AppThemeProvider system={theme}>
      <ColorModeSync />
      <AnnouncerRegion />
      <Suspense>
        <BackgroundTasks />
      </Suspense>
      {isReady ? <PopupPage /> : <StartingScreen />}
    </AppThemeProvider>
  )
}
