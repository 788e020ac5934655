import { useState } from 'react'
import { launchAppLink } from '@/core/desktop/app-links'

/** State of a launch. Browsers don't report whether a link has opened the desktop app, so the page asks the user. */
export type DesktopAppLaunch = ReturnType<typeof useDesktopAppLaunch>

export function useDesktopAppLaunch() {
  const [link, setLink] = useState<string>()
  const [step, setStep] = useState<'confirm' | 'notOpened'>()
  const launch = (next: string) => {
    setLink(next)
    launchAppLink(next)
    setStep('confirm')
  }
  return {
    step,
    launch,
    retry: () => link && launch(link),
    markNotOpened: () => setStep('notOpened'),
    close: () => setStep(undefined),
  }
}
