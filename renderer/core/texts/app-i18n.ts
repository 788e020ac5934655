// The texts of the page, by key. English is the model of every language: its table gives the compiler the keys,
// and its words stand in for whatever another language lacks.
import { createInstance } from 'i18next'
import { initReactI18next, setI18n } from 'react-i18next'
import type english from '../../../locales/en.json'
import { signedOutTexts } from './signed-out-texts'

declare module 'i18next' {
  interface CustomTypeOptions {
    defaultNS: 'translation'
    resources: { translation: typeof english }
  }
}

/** Screens take it through `useTranslation`; everything else calls `appI18n.t`. */
export const appI18n = createInstance()

appI18n.use(initReactI18next).init({
  lng: 'en',
  fallbackLng: 'en',
  defaultNS: 'translation',
  resources: { en: { translation: signedOutTexts } },
  // React escapes what it draws.
  interpolation: { escapeValue: false },
  react: { useSuspense: false },
  // The compiler doesn't see keys that are put together. A call that brings its own words needs no table.
  saveMissing: true,
  missingKeyHandler: (_languages, _namespace, key, shown) => {
    if (shown === key) console.warn(`There is no text "${key}".`)
  },
})
// The hook copies its instance, field by field, for each component that mounts: this one has none of its own.
setI18n(Object.create(appI18n))
// Screen readers pronounce the page in the language that it really shows.
appI18n.on('languageChanged', () => {
  document.documentElement.lang = appI18n.resolvedLanguage ?? 'en'
})
appI18n.services.formatter?.add('currency', (amount: number, language, options) =>
  new Intl.NumberFormat(language, {
    style: 'currency',
    currency: 'USD',
    numberingSystem: 'latn',
    ...options,
  }).format(amount),
)
