// The tables of the languages beside English, each fetched when it is wanted: together they weigh megabytes. A variant
// (es-MX) holds only what it words otherwise than its base (es), so its base is fetched along with it.

import canadianEnglish from '../../../locales/en-CA.json'
import britishEnglish from '../../../locales/en-GB.json'
import americanEnglish from '../../../locales/en-US.json'
import { appI18n } from './app-i18n'

type LocaleTable = Record<string, unknown>

/** A copy of a whole table takes longer than the first picture has. */
const AS_IT_IS = { skipCopy: true }

// A few words each: most people would else wait for them at every start.
const ENGLISH = { 'en-GB': britishEnglish, 'en-CA': canadianEnglish, 'en-US': americanEnglish }
for (const [code, table] of Object.entries(ENGLISH)) appI18n.addResourceBundle(code, 'translation', table)

export const localeLoaders: Record<string, () => Promise<LocaleTable>> = {
  es: async () => (await import('../../../locales/es.json')).default,
  'es-MX': async () => (await import('../../../locales/es-MX.json')).default,
  'es-US': async () => (await import('../../../locales/es-US.json')).default,
  'fr-CA': async () => (await import('../../../locales/fr-CA.json')).default,
  ko: async () => (await import('../../../locales/ko.json')).default,
  ne: async () => (await import('../../../locales/ne.json')).default,
  te: async () => (await import('../../../locales/te.json')).default,
}

/** The tables that a language tag reads from, itself before its base; English needs none. */
export function getLocaleCandidates(tag: string): string[] {
  const base = tag.split('-', 1)
  return [...new Set([tag, ...base])].filter(code => Object.hasOwn(localeLoaders, code))
}

/** Whether the page has every table that the tag reads from. */
export function hasLocaleBundles(tag: string): boolean {
  return getLocaleCandidates(tag).every(hasLocaleBundle)
}

/** Resolves once it has. */
export async function ensureLocaleBundles(tag: string): Promise<void> {
  await Promise.all(getLocaleCandidates(tag).map(ensureLocaleBundle))
}

function hasLocaleBundle(code: string): boolean {
  return appI18n.hasResourceBundle(code, 'translation')
}

async function ensureLocaleBundle(code: string): Promise<void> {
  if (hasLocaleBundle(code)) return
  const table = await localeLoaders[code]?.().catch(fetchAnew)
  // Whoever asked at the same time has the same table.
  if (!hasLocaleBundle(code)) appI18n.addResourceBundle(code, 'translation', table, false, false, AS_IT_IS)
}

/** A browser asks for a script once: one that has not come may do so under another address. */
async function fetchAnew(failure: unknown): Promise<LocaleTable> {
  const [address] = /\S+:\/\/\S+$/.exec(String(failure)) ?? []
  if (!address) throw failure
  const script: { default: LocaleTable } = await import(/* @vite-ignore */ `${address}?${Date.now()}`)
  return script.default
}
