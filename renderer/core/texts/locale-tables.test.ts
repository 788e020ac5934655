import { expect, it } from 'vitest'
import english from '../../../locales/en.json'

const tables = import.meta.glob<object>('../../../locales/*.json', { import: 'default', eager: true })

function flatten(table: object, path = ''): [key: string, text: string][] {
  return Object.entries(table).flatMap(([name, value]): [string, string][] =>
    typeof value === 'object' && value !== null
      ? flatten(value, `${path}${name}.`)
      : [[path + name, String(value)]],
  )
}

/**
 * Returns all placeholders and elements of a text, including repeated ones. Suffixes for English plurals are ignored,
 * because translations may omit or repeat them.
 */
function getPlaceholders(text: string): string {
  const placeholders = text.match(/\{\{[^}]*\}\}|\{[A-Z_]*\}|<\/?\w+\s*\/?>/g) ?? []
  return placeholders
    .map(placeholder => placeholder.replaceAll(/\s/g, ''))
    .filter(placeholder => !/^\{\{(suffix|pageSuffix)\}\}$/.test(placeholder))
    .sort()
    .join()
}

/** Texts with leading or trailing spaces are joined to other texts, so translations need the spaces too. */
const hasSpacesOf = (original: string, text: string) =>
  [/^\s/, /\s$/].every(space => !space.test(original) || space.test(text))

const englishTexts = new Map(flatten(english))

it.each(Object.entries(tables))(
  '%s has only keys of the English table, with equal placeholders',
  (_file, table) => {
    const errors = flatten(table).flatMap(([key, text]) => {
      const original = englishTexts.get(key)
      if (original === undefined) return [`${key} is no text of English`]
      if (getPlaceholders(original) !== getPlaceholders(text))
        return [`${key}: ${getPlaceholders(original)} | ${getPlaceholders(text)}`]
      return hasSpacesOf(original, text) ? [] : [`${key}: "${original}" | "${text}"`]
    })
    expect(errors).toEqual([])
  },
)
