/*
 * Checks what the branding hooks return for a partner, which mockPbx puts into the session record
 * in Jotai's default store. The hooks are rendered without a provider and so read that same store.
 * It keeps its value between tests, so each test of a hook calls mockPbx before it reads one.
 */
import { render, renderHook, screen, waitFor } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { afterEach, expect, it, vi } from 'vitest'
import type { Pbx } from '@/core/service/pbxes'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { getDesktopPlatform } from './desktop-platform'
import {
  useDesktopAppName,
  useDesktopInstallerUrl,
  useExternalIdField,
  useHasPartnerBranding,
  usePartnerBranding,
  usePartnerLogo,
  usePopupLogo,
  useShowTexting,
} from './use-partner-branding'

function mockPbx(partnerKey: string, features: Partial<Pbx['features']> = {}, deepLinkPattern?: string) {
  const pbx = { id: 7, partner: { key: partnerKey, deep_link_pattern: deepLinkPattern ?? null }, features }
  // The JSON round trip yields an untyped value, so the few fields given here pass as a whole
  // session record.
  getDefaultStore().set(userSessionDataAtom, JSON.parse(JSON.stringify({ pbxId: 7, pbx })))
}

/**
 * Returns the value after the first render. Later changes are not seen, so a test that changes the
 * PBX or the user agent calls it again.
 */
function readHook<Result>(hook: () => Result): Result {
  return renderHook(hook).result.current
}

afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

// An edition from getPartnerId wins over the partner of the PBX, except for default, and an
// unknown partner gets the standard theme.
it.each([
  ['', 'brisala', 'brisala', true],
  ['morvane', 'brisala', 'morvane', true],
  ['default', 'tiblen', 'tiblen', true],
  ['', 'unknown-partner', 'standard', false],
])(
  'gives the edition "%s" on a PBX of the partner "%s" the theme "%s"',
  async (edition, partner, theme, isPartner) => {
    if (edition) vi.stubGlobal('vantri', { getPartnerId: async () => edition })
    mockPbx(partner)
    const branding = renderHook(usePartnerBranding).result
    // The edition arrives through a promise, so the first render can still have another theme.
    await waitFor(() => expect(branding.current.theme).toBe(theme))
    expect(readHook(useHasPartnerBranding)).toBe(isPartner)
  },
)

it('gives both logos an accessible name, and the popup logo of a partner a white mark', () => {
  mockPbx('morvane-elvio')
  const [Logo, PopupLogo] = [readHook(usePartnerLogo), readHook(usePopupLogo)]
  render([<Logo key="full" width={200} />, <PopupLogo key="popup" />])
  // Matches come in document order, so the full logo is the first.
  const [logo, popupLogo] = screen.getAllByRole('img', { name: 'Morvane Elvio' })
  expect(logo?.getAttribute('width')).toBe('200')
  expect(popupLogo?.getAttribute('color')).toBe('#fff')
})

it.each([
  ['morvane', {}, false],
  ['morvane-elvio', { show_texting: true }, true],
  ['tiblen', {}, true],
  ['', { show_texting: false }, false],
])('offers texting to the partner "%s" with the features %o: %s', (partner, features, isOffered) => {
  mockPbx(partner, features)
  expect(readHook(useShowTexting)).toBe(isOffered)
})

// The standard edition has no pair of fields to choose from, and gets external_id_value even
// without the flag.
it.each([
  ['halvoro', { is_selvane: true }, 'external_id_value'],
  ['halvoro', {}, 'guarantor_external_id'],
  ['', {}, 'external_id_value'],
])(
  'identifies patients of the partner "%s" with the features %o by the field %s',
  (partner, features, field) => {
    mockPbx(partner, features)
    expect(readHook(useExternalIdField)).toBe(field)
  },
)

it('returns the link to patient records of the current PBX, and none if that PBX has none', () => {
  mockPbx('halvoro', {}, 'practice://patient/{id}')
  expect(readHook(usePartnerBranding).deepLinkPattern).toBe('practice://patient/{id}')
  mockPbx('halvoro')
  expect(readHook(usePartnerBranding)).not.toHaveProperty('deepLinkPattern')
})

const MAC = 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 Safari/605.1.15'
const WINDOWS = 'Mozilla/5.0 (Windows NT 10.0; Win64; x64) Chrome/140.0.0.0'

// A tablet can send the same agent as a Mac, so only the touch points tell them apart. The last
// two agents contain Windows but are no desktops, so isDesktopUserAgent must reject them first.
it.each([
  [MAC, 0, 'mac'],
  [MAC, 5, null],
  [WINDOWS, 10, 'windows'],
  ['Mozilla/5.0 (X11; Linux x86_64) Chrome/140.0.0.0', 0, null],
  ['Mozilla/5.0 (Windows Phone 10.0; Android 6.0.1) Chrome/52.0', 5, null],
  ['Mozilla/5.0 (SMART-TV; Windows) Chrome/90.0', 0, null],
])('reads from the user agent "%s" with %i touch points the platform %s', (agent, touchPoints, platform) => {
  expect(getDesktopPlatform(agent, touchPoints)).toBe(platform)
})

it('links to the installer of the partner’s desktop app, or else to the general download page', () => {
  const agent = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(WINDOWS)
  mockPbx('morvane-elvio')
  expect(readHook(useDesktopAppName)).toBe('Morvane Elvio Phones')
  expect(readHook(useDesktopInstallerUrl)).toMatch(/\/Morvane\+Elvio\+Phones\+Setup\.exe$/)
  agent.mockReturnValue('Mozilla/5.0 (X11; Linux x86_64)')
  expect(readHook(useDesktopInstallerUrl)).toBe('https://vantri.example/download')
  agent.mockReturnValue(WINDOWS)
  // Tiblen has no desktop app of its own, so it gets the standard name and the general page even
  // on Windows.
  mockPbx('tiblen')
  expect([readHook(useDesktopAppName), readHook(useDesktopInstallerUrl)]).toEqual([
    'Vantri',
    'https://vantri.example/download',
  ])
})
