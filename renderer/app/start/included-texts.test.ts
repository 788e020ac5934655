import { expect, it } from 'vitest'
import { signedOutTexts } from '@/core/texts/signed-out-texts'
import { englishPopupTexts } from '@/phone/popup-page'

const sources = import.meta.glob<string>(
  [
    '../{clock-skew,password-reset,pbx-choice,sign-in,sign-in-frame,start}/**/*.tsx',
    '../../phone/{popup-page,popup/**/*,announcements/*,action-tiles/park*}.{ts,tsx}',
  ],
  { query: '?raw', import: 'default', eager: true },
)

it.each([
  ['before the signed-in part is loaded', signedOutTexts, /^\.\.\/\w/],
  ['in the popup', { ...signedOutTexts, ...englishPopupTexts }, /\/phone\//],
])('includes all texts that are shown %s', (_when, texts, pathPattern) => {
  const files = Object.entries(sources).filter(([path]) => pathPattern.test(path))
  const keys = files.flatMap(([, source]) => [...source.matchAll(/'([a-z]\w*\.[\w.]+)'/gi)])
  const findText = (key: string) =>
    key.split('.').reduce<unknown>((group, name) => Object(group)[name], texts)
  expect(keys.length).toBeGreaterThan(3)
  // Texts with a count have several plural forms.
  const hasText = (key: string) => typeof (findText(key) ?? findText(`${key}_other`)) === 'string'
  expect(keys.map(([, key = '']) => key).filter(key => !hasText(key))).toEqual([])
})
