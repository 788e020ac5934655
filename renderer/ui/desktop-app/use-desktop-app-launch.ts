import { useState } from 'react'
import { launchAppLink } from '@/core/desktop/app-links'

/** A page is never told whether a link has opened the desktop app: it asks the user. */
export type LaunchCheck = ReturnType<typeof useDesktopAppLaunch>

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
