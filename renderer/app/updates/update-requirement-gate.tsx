import { lazy, type ReactNode, Suspense, useState } from 'react'
import { captureException } from '@/core/logging/crash-reports'
import { isDesktopApp } from '@/core/platform/platform'

// Browsers have no use for it. An app that can't load it can still make calls.
const UpdateWatch = lazy(async () => {
  try {
    return { default: (await import('./update-watch')).UpdateWatch }
  } catch (error) {
    captureException(error)
    return { default: () => null }
  }
})

/** Takes the app away while its version is no longer allowed to be a phone. */
export function UpdateRequirementGate({ children }: { children: ReactNode }) {
  const [isClosed, setIsClosed] = useState(false)
  return (
    <>
      {isDesktopApp() && (
        <Suspense>
          <UpdateWatch isClosed={isClosed} onClosedChange={setIsClosed} />
        </Suspense>
      )}
      {!isClosed && children}
    </>
  )
}
