// The texts of a language outside the page, to find buttons by their names.
import { existsSync, readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import type { ParseKeys } from 'i18next'

export type TextKey = ParseKeys

type Table = { [part: string]: Table | string }

/** Returns a function that looks up a text as the page does: in the variant, its language, then English. */
export function createTranslateFunction(language: string): (key: TextKey) => string {
  const tables = [...new Set([language, ...language.split('-', 1), 'en'])].flatMap(readTable)
  return key => {
    for (const table of tables) {
      const text = key
        .split('.')
        .reduce<Table | string | undefined>(
          (found, part) => (typeof found === 'object' ? found[part] : found),
          table,
        )
      if (typeof text === 'string') return text
    }
    throw new Error(`There is no text "${key}".`)
  }
}

function readTable(language: string): Table[] {
  const path = resolve(import.meta.dirname, `../../locales/${language}.json`)
  return existsSync(path) ? [JSON.parse(readFileSync(path, 'utf8'))] : []
}
