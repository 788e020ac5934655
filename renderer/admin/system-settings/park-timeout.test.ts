import { expect, it } from 'vitest'
import { normalizeParkTimeout } from './park-timeout'

it.each([
  ['', 300],
  ['soon', 300],
  ['0', 300],
  ['10', 30],
  ['600', 600],
  ['5000', 1800],
])('reads the timeout "%s" as %i seconds', (typed, seconds) => {
  expect(normalizeParkTimeout(typed)).toBe(seconds)
})
