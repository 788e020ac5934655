/*
 * Checks login validation, title case and white space with literal inputs.
 */
import { expect, it } from 'vitest'
import { collapseWhitespace, isValidEmail, toTitleCase } from './text'

// Without "@" a text passes as a user name. With it, the whole text must match, so a trailing
// blank fails.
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
])('accepts %j as a user name or e-mail address: %s', (text, valid) => {
  expect(isValidEmail(text)).toBe(valid)
})

it('converts names to title case, but keeps abbreviations', () => {
  // "and" is as short as "NY", but isn't in upper case.
  expect(toTitleCase('DR. SMITH and SONS NY élodie')).toBe('DR. Smith And Sons NY Élodie')
})

it('collapses white space to single spaces', () => {
  expect(collapseWhitespace('\n Anna \t Peeters\u00a0 ')).toBe('Anna Peeters')
})
