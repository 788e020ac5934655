import { expect, it } from 'vitest'
import { signedOutTexts } from '@/core/texts/signed-out-texts'

const sources = import.meta.glob<string>(
  '../{clock-skew,password-reset,pbx-choice,sign-in,sign-in-frame,start}/**/*.tsx',
  {
    query: '?raw',
    import: 'default',
    eager: true,
  },
)

it('has every text at hand that is shown before the signed-in part is loaded', () => {
  const calls = Object.values(sources).flatMap(source => [...source.matchAll(/\bt\(\s*'([\w.]+)'/g)])
  const keys = calls.map(([, key = '']) => key)
  const find = (key: string) =>
    key.split('.').reduce<unknown>((group, name) => Object(group)[name], signedOutTexts)
  expect(keys.length).toBeGreaterThan(20)
  expect(keys.filter(key => typeof find(key) !== 'string')).toEqual([])
})
