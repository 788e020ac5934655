import { lazy, type ReactNode, Suspense, useState } from 'react'
import { captureException } from '@/core/logging/crash-reports'
import { isDesktopApp } from '@/core/platform/platform'

// Only the desktop app loads this script. If loading fails, the app can still make calls.
const AppUpdateWatcher = lazy(async () => {
  try {
    return { default: (await import('./update-watch')).AppUpdateWatcher }
  } catch (error) {
    captureException(error)
    return { default: () => null }
  }
})

/** Unmounts the app while an update is required, once there is no call and no unsaved work. */
export function UpdateRequirementGate({ children }: { children: ReactNode }) {
  const [isClosed, setIsClosed] = useState(false)
  return (
    <>
      {isDesktopApp() && (
        <Suspense>
          <AppUpdateWatcher isClosed={isClosed} onClosedChange={setIsClosed} />
        </Suspense>
      )}
      {!isClosed && children}
    </>
  )
}
