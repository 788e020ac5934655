import { changeAppSettings } from '@/core/settings/stored-settings'
import { ensureLocaleBundles, getBrowserLanguage } from '@/core/texts/language-bundles'

export const LANGUAGES = [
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
type Language = (typeof LANGUAGES)[number]

let latest = Symbol()

/**
 * Changes the language, or uses that of the browser if it is undefined. The texts are loaded first, so that the app
 * keeps its language if that fails.
 */
export async function changePreferredLanguage(language: Language | undefined): Promise<void> {
  const choice = Symbol()
  latest = choice
  await ensureLocaleBundles(language ?? getBrowserLanguage())
  if (latest === choice) changeAppSettings('language', { preferredLanguage: language })
}
