/*
 * Checks each key by itself, and that a letter, two keys together and an empty string are refused.
 */
import { expect, it } from 'vitest'
import { DTMF_KEYS, isDtmfKey } from './dtmf-keys'

it('accepts only the twelve keys of a phone', () => {
  expect([...'123456789*0#'].every(isDtmfKey)).toBe(true)
  expect(DTMF_KEYS).toHaveLength(12)
  expect(['a', '12', ''].some(isDtmfKey)).toBe(false)
})
