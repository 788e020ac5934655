import { getDefaultStore } from 'jotai'
import { useEffect, useState } from 'react'
import { captureException } from '@/core/logging/crash-reports'
import { type AppSettings, appSettingsAtom, useAppSetting } from '@/core/settings/stored-settings'
import { appI18n } from '@/core/texts/app-i18n'
import { ensureLocaleBundles, hasLocaleBundles } from '@/core/texts/language-bundles'

/** Begins before anything is drawn, which then seldom has to wait. A failure is told by `useLanguage`. */
export function fetchLanguage(): void {
  ensureLocaleBundles(chooseLanguage(getDefaultStore().get(appSettingsAtom))).catch(() => {})
}

/** Keeps the page in the user's language. False until the first texts can be shown in it. */
export function useLanguage(): boolean {
  const language = useAppSetting(chooseLanguage)
  // English comes with the page: its first picture waits for nothing, and is drawn once.
  const [isReady, setIsReady] = useState(() => {
    const isAtHand = hasLocaleBundles(language)
    if (isAtHand) void appI18n.changeLanguage(language)
    return isAtHand
  })
  useEffect(() => {
    let isWanted = true
    const show = async () => {
      // Words that cannot be fetched are shown in English.
      await ensureLocaleBundles(language).catch(cause =>
        // A fetch that fails is no news by itself.
        captureException(new Error(`The texts for ${language} could not be fetched: ${cause}`)),
      )
      if (!isWanted) return
      if (appI18n.language !== language) await appI18n.changeLanguage(language)
      setIsReady(true)
    }
    show()
    return () => {
      isWanted = false
    }
  }, [language])
  return isReady
}

function chooseLanguage({ language }: AppSettings): string {
  return language.preferredLanguage ?? navigator.language
}
