import { appI18n } from './app-i18n'

/** Formats a count for people, with its digits grouped: 20,000 in English, 20.000 in Spanish. */
export function formatCount(count: number): string {
  return new Intl.NumberFormat(appI18n.language, { numberingSystem: 'latn' }).format(count)
}
