import { expect, it } from 'vitest'
import { escapeDisplayName, unescapeDisplayName } from './display-name'

it('escapes names without changing them, except for line breaks', () => {
  for (const name of ['Jane "JJ" Roe', 'C:\\Practice\\', 'José']) {
    expect(unescapeDisplayName(escapeDisplayName(name))).toBe(name)
  }
  expect(escapeDisplayName('Jane "JJ"\r\nRoe')).toBe('Jane \\"JJ\\" Roe')
})
