// The texts of the app by key. The English table defines the types of the keys, and is the fallback for texts that are
// missing in another language.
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

/** The i18next instance. Components should use `useTranslation`, other code `appI18n.t`. */
export const appI18n = createInstance()

appI18n.use(initReactI18next).init({
  lng: 'en',
  fallbackLng: 'en',
  defaultNS: 'translation',
  // i18next adds the texts that load later to this object.
  resources: { en: { translation: structuredClone(signedOutTexts) } },
  // React already escapes text.
  interpolation: { escapeValue: false },
  react: { useSuspense: false },
  // The compiler can't check keys that are composed at runtime. Calls with a default text need no key in the table.
  saveMissing: true,
  missingKeyHandler: (_languages, _namespace, key, shown) => {
    if (shown === key) console.warn(`There is no text "${key}".`)
  },
})
// `useTranslation` copies all own fields of the instance whenever a component mounts. This object has none, which is
// faster.
setI18n(Object.create(appI18n))
// Screen readers need the language that is actually displayed, which may be the fallback.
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
