import { useEffect, useState } from 'react'
import { captureException } from '@/core/logging/crash-reports'
import { useAppSetting } from '@/core/settings/stored-settings'
import { appI18n } from '@/core/texts/app-i18n'
import { ensureLocaleBundles } from '@/core/texts/language-bundles'

/** Keeps the page in the user's language. False until the first texts can be shown in it. */
export function useLanguage(): boolean {
  const language = useAppSetting(settings => settings.language.preferredLanguage) ?? navigator.language
  // English comes with the page: its first picture waits for nothing, and is drawn once.
  const [isReady, setIsReady] = useState(() => {
    const isEnglish = /^en\b/.test(language)
    if (isEnglish) void appI18n.changeLanguage(language)
    return isEnglish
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
