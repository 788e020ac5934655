/*
 * Checks when `translateText` returns the translation, and when it fills the default text itself.
 */
import { expect, it } from 'vitest'
import { appI18n } from './app-i18n'
import { translateText } from './translate-text'

// Without `values`, placeholders stay as written, but with an empty object they become empty. A
// returned key counts as a missing translation, an empty text as a valid one.
it.each([
  ['no translation function', undefined, 'Jump to page {{ page }}', { page: 3 }, 'Jump to page 3'],
  ['no values', undefined, '{{start}} of {{total}}', undefined, '{{start}} of {{total}}'],
  ['a value that is missing', undefined, 'Update ready ({{version}})', {}, 'Update ready ()'],
  ['a function that returns the key', (key: string) => key, 'Page {{page}}', { page: 3 }, 'Page 3'],
  ['an empty translation', () => '', 'Page', undefined, ''],
  ['a missing key', appI18n.t, 'Page {{page}}', { page: 3 }, 'Page 3'],
])('returns the right text with %s', (_what, t, defaultText, values, expected) => {
  expect(translateText(t, 'some.key', defaultText, values)).toBe(expected)
})
