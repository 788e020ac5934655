import { expect, it } from 'vitest'
import { escapeDisplayName, readDisplayName } from './display-name'

it('brings names whole over the line, and in one piece', () => {
  for (const name of ['Jane "JJ" Roe', 'C:\\Practice\\', 'José']) {
    expect(readDisplayName(escapeDisplayName(name))).toBe(name)
  }
  expect(escapeDisplayName('Jane "JJ"\r\nRoe')).toBe('Jane \\"JJ\\" Roe')
})
