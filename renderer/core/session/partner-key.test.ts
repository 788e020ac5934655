import { afterEach, expect, it, vi } from 'vitest'
import { getPartnerId, getPartnerIdFromShell, hasShellPartnerId, resolvePartnerKey } from './partner-key'

afterEach(() => {
  vi.unstubAllGlobals()
})

it.each([
  ['brisala', 'morvane', 'brisala'],
  ['acme', 'morvane', 'morvane'],
  ['', 'morvane-elvio', 'morvane-elvio'],
  [null, undefined, ''],
  ['acme', 'other', ''],
])('resolves the edition %s and the PBX partner %s to "%s"', (edition, partner, expected) => {
  expect(resolvePartnerKey(edition, partner)).toBe(expected)
})

it('reads the edition from the shell, and falls back to the standard edition', async () => {
  expect([hasShellPartnerId(), await getPartnerIdFromShell(), await getPartnerId()]).toEqual([
    false,
    null,
    '',
  ])
  const getPartnerIdOfShell = vi.fn(async () => 'tiblen')
  vi.stubGlobal('vantri', { getPartnerId: getPartnerIdOfShell })
  expect([hasShellPartnerId(), await getPartnerIdFromShell()]).toEqual([true, 'tiblen'])
  getPartnerIdOfShell.mockResolvedValue('default')
  expect(await getPartnerIdFromShell()).toBe('')
  getPartnerIdOfShell.mockResolvedValue('acme')
  expect(await getPartnerIdFromShell()).toBeNull()

  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  getPartnerIdOfShell.mockRejectedValue(new Error('The shell is gone.'))
  expect(await getPartnerId()).toBe('')
  expect(warn).toHaveBeenCalledOnce()
})
