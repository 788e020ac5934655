import { changeAppSettings } from '@/core/settings/stored-settings'
import { ensureLocaleBundles } from '@/core/texts/language-bundles'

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

/** Without a language, that of the browser. The words come first: without them the app keeps to those that it has. */
export async function chooseLanguage(language: Language | undefined): Promise<void> {
  const choice = Symbol()
  latest = choice
  await ensureLocaleBundles(language ?? navigator.language)
  if (latest === choice) changeAppSettings('language', { preferredLanguage: language })
}
