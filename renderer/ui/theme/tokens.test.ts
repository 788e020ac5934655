import { expect, it } from 'vitest'
import { colorTokenVar, toCssSize } from './tokens'

it.each([
  ['brand.solid', 'var(--brand-solid)'],
  [{ default: 'brand.solid' }, 'var(--brand-solid)'],
  ['bg.mutedLow', 'var(--bg-muted-low)'],
  ['FG.Default', 'var(--fg-default)'],
])('returns the variable of the color %o', (token, variable) => {
  expect(colorTokenVar(token)).toBe(variable)
})

it.each([
  [16, '16px'],
  [0, '0px'],
  ['2.5', '2.5px'],
  ['12px', '12px'],
  ['100%', '100%'],
])('converts %o to the CSS length %s', (value, length) => {
  expect(toCssSize(value)).toBe(length)
})
