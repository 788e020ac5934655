import { expect, it } from 'vitest'
import { collapseWhitespace, isValidEmail, toTitleCase } from './text'

it.each([
  ['anna', true],
  ['Anna.Peeters@Practice.Example', true],
  ['anna@[10.0.0.1]', true],
  ['"anna peeters"@practice.example', true],
  ['anna@', false],
  ['@practice.example', false],
  ['anna@practice', false],
  ['anna@practice.example ', false],
  ['anna..peeters@practice.example', false],
  ['anna@peeters@practice.example', false],
])('lets %j sign in: %s', (text, valid) => {
  expect(isValidEmail(text)).toBe(valid)
})

it('writes names in title case, but leaves abbreviations', () => {
  expect(toTitleCase('DR. SMITH and SONS NY élodie')).toBe('DR. Smith And Sons NY Élodie')
})

it('leaves one blank between words', () => {
  expect(collapseWhitespace('\n Anna \t Peeters\u00a0 ')).toBe('Anna Peeters')
})
