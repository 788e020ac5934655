// Loads the texts of languages other than English on demand, because they are several megabytes. A regional variant
// (es-MX) contains only the texts that differ from its base language (es), so both tables are loaded.
import canadianEnglish from '../../../locales/en-CA.json'
import britishEnglish from '../../../locales/en-GB.json'
import americanEnglish from '../../../locales/en-US.json'
import { appI18n } from './app-i18n'

type LocaleTable = Record<string, unknown>

/** Copying a whole table would delay the first paint. */
const WITHOUT_COPY = { skipCopy: true }

// These tables are small. Loading them separately would delay each start for most users.
const ENGLISH_VARIANTS = { 'en-GB': britishEnglish, 'en-CA': canadianEnglish, 'en-US': americanEnglish }
for (const [code, table] of Object.entries(ENGLISH_VARIANTS))
  appI18n.addResourceBundle(code, 'translation', table)

export const localeLoaders: Record<string, () => Promise<LocaleTable>> = {
  es: async () => (await import('../../../locales/es.json')).default,
  'es-MX': async () => (await import('../../../locales/es-MX.json')).default,
  'es-US': async () => (await import('../../../locales/es-US.json')).default,
  'fr-CA': async () => (await import('../../../locales/fr-CA.json')).default,
  ko: async () => (await import('../../../locales/ko.json')).default,
  ne: async () => (await import('../../../locales/ne.json')).default,
  te: async () => (await import('../../../locales/te.json')).default,
}

/**
 * Returns the language of the browser, for which the app may have no texts. WebKit reports "C" for a system without a
 * language, which formats reject.
 */
export function getBrowserLocale(): string {
  try {
    return Intl.getCanonicalLocales(navigator.language)[0] ?? 'en'
  } catch {
    return 'en'
  }
}

/** Returns the tables for a language tag: the variant, then its base language. None for English. */
export function getLocaleCandidates(tag: string): string[] {
  const base = tag.split('-', 1)
  return [...new Set([tag, ...base])].filter(code => Object.hasOwn(localeLoaders, code))
}

/** Returns whether all tables for the tag are loaded. */
export function areLocaleBundlesLoaded(tag: string): boolean {
  return getLocaleCandidates(tag).every(isLocaleBundleLoaded)
}

/** Loads the missing tables for the tag. */
export async function ensureLocaleBundles(tag: string): Promise<void> {
  await Promise.all(getLocaleCandidates(tag).map(ensureLocaleBundle))
}

function isLocaleBundleLoaded(code: string): boolean {
  return appI18n.hasResourceBundle(code, 'translation')
}

async function ensureLocaleBundle(code: string): Promise<void> {
  if (isLocaleBundleLoaded(code)) return
  const table = await localeLoaders[code]?.().catch(retryImport)
  // Another call may have added the table in the meantime.
  if (!isLocaleBundleLoaded(code))
    appI18n.addResourceBundle(code, 'translation', table, false, false, WITHOUT_COPY)
}

/** Imports a script again after an error. Browsers don't repeat a failed import unless its URL differs. */
async function retryImport(failure: unknown): Promise<LocaleTable> {
  const [url] = /\S+:\/\/\S+$/.exec(String(failure)) ?? []
  if (!url) throw failure
  const script: { default: LocaleTable } = await import(/* @vite-ignore */ `${url}?${Date.now()}`)
  return script.default
}
