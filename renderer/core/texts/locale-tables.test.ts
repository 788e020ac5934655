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
function findSlots(text: string): string {
  const slots = text.match(/\{\{[^}]*\}\}|\{[A-Z_]*\}|<\/?\w+\s*\/?>/g) ?? []
  return slots
    .map(slot => slot.replaceAll(/\s/g, ''))
    .filter(slot => !/^\{\{(suffix|pageSuffix)\}\}$/.test(slot))
    .sort()
    .join()
}

/** Texts with leading or trailing spaces are joined to other texts, so translations need the spaces too. */
const hasBlanksOf = (original: string, text: string) =>
  [/^\s/, /\s$/].every(blank => !blank.test(original) || blank.test(text))

const textsOfEnglish = new Map(flatten(english))

it.each(Object.entries(tables))(
  '%s has only keys of the English table, with equal placeholders',
  (_file, table) => {
    const misfits = flatten(table).flatMap(([key, text]) => {
      const original = textsOfEnglish.get(key)
      if (original === undefined) return [`${key} is no text of English`]
      if (findSlots(original) !== findSlots(text))
        return [`${key}: ${findSlots(original)} | ${findSlots(text)}`]
      return hasBlanksOf(original, text) ? [] : [`${key}: "${original}" | "${text}"`]
    })
    expect(misfits).toEqual([])
  },
)
