/*
 * Hands a locale and a translation function to components through a React context. The provider
 * derives `text` from `t`, so that components can pass a default text with each key. Without a
 * provider, the context default applies and `text` returns the default texts.
 */
import { createContext, type ReactNode, useContext, useMemo } from 'react'
import { createTextTranslator, type TranslateWithDefault, type TranslationFunction } from './translate-text'

interface SharedUiI18n {
  locale: string
  t: TranslationFunction | undefined
  text: TranslateWithDefault
}

const DEFAULT_LOCALE = 'en-US'

const SharedUiI18nContext = createContext<SharedUiI18n>({
  locale: DEFAULT_LOCALE,
  t: undefined,
  text: createTextTranslator(undefined),
})

interface SharedUiI18nProviderProps {
  t?: TranslationFunction | undefined
  locale?: string | undefined
  children: ReactNode
}

/** Provides the translation function and locale of a page to shared components. */
export function SharedUiI18nProvider({ t, locale, children }: SharedUiI18nProviderProps) {
  // `Intl` rejects tags with underscores, so `fr_CA` becomes `fr-CA`. `||` also replaces an empty
  // locale, which `??` would keep.
  const tag = locale?.replaceAll('_', '-') || DEFAULT_LOCALE
  // A new object on each render would render all consumers again, so pass a stable `t`.
  const value = useMemo(() => ({ locale: tag, t, text: createTextTranslator(t) }), [tag, t])
  return <SharedUiI18nContext value={value}>{children}</SharedUiI18nContext>
}

export function useSharedUiI18n(): SharedUiI18n {
  return useContext(SharedUiI18nContext)
}
