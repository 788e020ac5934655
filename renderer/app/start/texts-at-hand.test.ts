import { expect, it } from 'vitest'
import { signedOutTexts } from '@/core/texts/signed-out-texts'
import { popupTexts } from '@/phone/popup-page'

const sources = import.meta.glob<string>(
  [
    '../{clock-skew,password-reset,pbx-choice,sign-in,sign-in-frame,start}/**/*.tsx',
    '../../phone/{popup-page.tsx,popup/**/*.tsx}',
  ],
  { query: '?raw', import: 'default', eager: true },
)

it.each([
  ['before the signed-in part is loaded', signedOutTexts, /^\.\.\/\w/],
  ['in the popup', { ...signedOutTexts, ...popupTexts }, /\/popup/],
])('has every text at hand that is shown %s', (_when, texts, where) => {
  const files = Object.entries(sources).filter(([path]) => where.test(path))
  const calls = files.flatMap(([, source]) => [...source.matchAll(/\bt\(([^)]*)/g)])
  const keys = calls.flatMap(([, values = '']) => [...values.matchAll(/'(\w+\.[\w.]+)'/g)])
  const find = (key: string) => key.split('.').reduce<unknown>((group, name) => Object(group)[name], texts)
  expect(keys.length).toBeGreaterThan(3)
  expect(keys.map(([, key = '']) => key).filter(key => typeof find(key) !== 'string')).toEqual([])
})
