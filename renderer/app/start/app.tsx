import type { ReactNode } from 'react'
import { RouterProvider, type RouterProviderProps } from 'react-router'
import { AnnouncerRegion } from '@/core/announcements/announcer-region'
import { useAnalyticsAndSignInSync } from '@/core/session/use-session-sync'
import { useDoNotDisturbTimer } from '@/core/settings/do-not-disturb'
import { usePartnerBranding } from '@/ui/branding/use-partner-branding'
import { AppThemeProvider } from '@/ui/theme/app-theme-provider'
import { SupportChatWidget } from '../support-chat/support-chat-widget'
import { UpdateRequirementGate } from '../updates/update-requirement-gate'
import { ColorModeSync } from './color-mode-sync'
import { useDeveloperKeySequences } from './developer-key-sequences'
import { StartingScreen } from './starting-screen'
import { useApplyLanguage } from './use-language'
import { usePopupTextQueueReset } from './use-popup-text-queue-reset'

/**
 * The root component of the main window, with everything that all pages need. Hooks that depend on the user's settings
 * are in components of their own, so that a change doesn't re-render the whole window.
 */
export function App({ router }: Pick<RouterProviderProps, 'router'>) {
  return (
    <PartnerTheme>
      <AppTasks />
      <ColorModeSync />
      <AnnouncerRegion />
      <SupportChatWidget router={router} />
      <UpdateRequirementGate>
        <TranslatedContent>
          {/* With transitions, the buttons of the previous record stay for a moment after a click on another one. */}
          <RouterProvider router={router} useTransitions={false} />
        </TranslatedContent>
      </UpdateRequirementGate>
    </PartnerTheme>
  )
}

function PartnerTheme({ children }: { children: ReactNode }) {
  const { theme } = usePartnerBranding()
  return <AppThemeProvider system={theme}>{children}</AppThemeProvider>
}

function TranslatedContent({ children }: { children: ReactNode }) {
  return useApplyLanguage() ? children : <StartingScreen />
}

function AppTasks() {
  useDeveloperKeySequences()
  useAnalyticsAndSignInSync()
  usePopupTextQueueReset()
  useDoNotDisturbTimer()
  return null
}
