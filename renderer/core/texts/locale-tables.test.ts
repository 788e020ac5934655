import { expect, it } from 'vitest'
import english from '../../../locales/en.json'

const tables = import.meta.glob<object>('../../../locales/*.json', { import: 'default', eager: true })

function flatten(table: object, path = ''): [key: string, text: unknown][] {
  return Object.entries(table).flatMap(([name, value]) =>
    typeof value === 'object' && value !== null
      ? flatten(value, `${path}${name}.`)
      : [[path + name, value] as [string, unknown]],
  )
}

/** What a caller fills in, and the elements that it puts around words. English endings are free to go. */
const findSlots = (text: unknown) =>
  [...new Set(String(text).match(/\{\{\s*(?!\w*suffix)\w+|<\w+>/gi))].sort().join()

const slotsOfEnglish = new Map(flatten(english).map(([key, text]) => [key, findSlots(text)]))

it.each(Object.entries(tables))('%s words keys of English, with the same places to fill', (_file, table) => {
  const misfits = flatten(table).filter(
    ([key, text]) => typeof text !== 'string' || slotsOfEnglish.get(key) !== findSlots(text),
  )
  expect(misfits).toEqual([])
})
