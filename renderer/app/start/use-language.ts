import { getDefaultStore } from 'jotai'
import { useEffect, useState } from 'react'
import { captureException } from '@/core/logging/crash-reports'
import { type AppSettings, appSettingsAtom, useAppSetting } from '@/core/settings/stored-settings'
import { appI18n } from '@/core/texts/app-i18n'
import { areLocaleBundlesLoaded, ensureLocaleBundles, getBrowserLocale } from '@/core/texts/language-bundles'

/** Starts loading the texts before the first render, which then rarely has to wait. `useApplyLanguage` reports failures. */
export function preloadTranslations(): void {
  ensureLocaleBundles(getLanguage(getDefaultStore().get(appSettingsAtom))).catch(() => {})
}

/** Sets the language of the page. Returns false until its texts have loaded. */
export function useApplyLanguage(): boolean {
  const language = useAppSetting(getLanguage)
  // English is part of the main script, so its first render doesn't wait and isn't repeated.
  const [isReady, setIsReady] = useState(() => {
    const isLoaded = areLocaleBundlesLoaded(language)
    if (isLoaded) void appI18n.changeLanguage(language)
    return isLoaded
  })
  useEffect(() => {
    let isCurrent = true
    const applyLanguage = async () => {
      // If the texts fail to load, the page is in English.
      await ensureLocaleBundles(language).catch(error =>
        // Crash reporting ignores network errors, so this is a new error.
        captureException(new Error(`The texts for ${language} could not be fetched: ${error}`)),
      )
      if (!isCurrent) return
      if (appI18n.language !== language) await appI18n.changeLanguage(language)
      setIsReady(true)
    }
    applyLanguage()
    return () => {
      isCurrent = false
    }
  }, [language])
  return isReady
}

function getLanguage({ language }: AppSettings): string {
  return language.preferredLanguage ?? getBrowserLocale()
}
