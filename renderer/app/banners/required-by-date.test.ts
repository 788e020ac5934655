/*
 * Checks the formatter with two languages, and that impossible, unpadded or missing dates give
 * undefined instead of a shifted day.
 */
import { expect, it } from 'vitest'
import { formatRequiredByDate } from './required-by-date'

it.each([
  ['2026-02-28', 'en', 'February 28'],
  ['2026-02-28', 'es', '28 de febrero'],
  ['2026-02-30', 'en', undefined],
  ['2026-13-01', 'en', undefined],
  ['2026-2-3', 'en', undefined],
  [null, 'en', undefined],
])('formats %s in %s as %s', (day, language, text) => {
  expect(formatRequiredByDate(day, language)).toBe(text)
})
