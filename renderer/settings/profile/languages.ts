import { changeAppSettings } from '@/core/settings/stored-settings'
import { ensureLocaleBundles, getBrowserLocale } from '@/core/texts/language-bundles'

export const LANGUAGE_CODES = [
  'en',
  'en-US',
  'en-GB',
  'en-CA',
  'es',
  'es-MX',
  'es-US',
  'fr-CA',
  'ko',
  'ne',
  'te',
] as const
type Language = (typeof LANGUAGE_CODES)[number]

let latestChange = Symbol()

/**
 * Changes the language, or uses that of the browser if it is undefined. The texts are loaded first, so that the app
 * keeps its language if that fails.
 */
export async function changePreferredLanguage(language: Language | undefined): Promise<void> {
  const change = Symbol()
  latestChange = change
  await ensureLocaleBundles(language ?? getBrowserLocale())
  if (latestChange === change) changeAppSettings('language', { preferredLanguage: language })
}
