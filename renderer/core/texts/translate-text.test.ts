import { expect, it } from 'vitest'
import { appI18n } from './app-i18n'
import { translateText } from './translate-text'

it.each([
  ['no page', undefined, 'Jump to page {{ page }}', { page: 3 }, 'Jump to page 3'],
  ['no values', undefined, '{{start}} of {{total}}', undefined, '{{start}} of {{total}}'],
  ['a value that is missing', undefined, 'Update ready ({{version}})', {}, 'Update ready ()'],
  ['a page that only knows the key', (key: string) => key, 'Page {{page}}', { page: 3 }, 'Page 3'],
  ['a page whose text is empty', () => '', 'Page', undefined, ''],
  ['a key that no table holds', appI18n.t, 'Page {{page}}', { page: 3 }, 'Page 3'],
])('falls back to English with %s', (_what, t, defaultText, values, expected) => {
  expect(translateText(t, 'some.key', defaultText, values)).toBe(expected)
})
