/*
 * Renders the whole stack in a router, next to the live regions and a page with the elements that
 * can receive the focus. Tests drive it from outside: announcements come through a fake feature
 * flag source, clock skew and web version through spies, and calls and update steps through their
 * shared state. They then look at the one slot that isn't inert, at the open class and at the
 * spoken texts. The state is shared between tests, so it is reset around each of them.
 */
import { act, render, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { FeatureFlag, setFeatureFlagSource } from '@/core/analytics/feature-flags'
import { AnalyticsTracker } from '@/core/analytics/tracker'
import { AnnouncerRegion } from '@/core/announcements/announcer-region'
import { mockShell } from '@/core/desktop/mock-shell'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { changeAppUpdateState } from '@/core/updates/update-state'
import { clearMockCalls, mockCalls } from '@/phone/mock-calls'
import * as clock from '../clock-skew/use-clock-skew'
import * as webApp from '../updates/use-web-app-version'
import { BannerStack } from './banner-stack'

const track = vi.spyOn(AnalyticsTracker.prototype, 'track')
const clockSkew = vi.spyOn(clock, 'useClockSkew')
/**
 * Does nothing until the flag source has received a callback to notify.
 */
let sendFlags = () => {}

/** Publishes announcements in the feed. The title of each is its id. */
function publish(...items: { id: string; [field: string]: unknown }[]): void {
  // The item is spread last, so a test can override the version, severity or title.
  const announcements = items.map(item => ({
    version: 1,
    severity: 'info',
    title: { en: item.id },
    ...item,
  }))
  // Each call replaces the whole feed, so announcements that aren't listed again disappear.
  setFeatureFlagSource({
    onFeatureFlags: callback => {
      sendFlags = () => callback([], {})
      return () => {}
    },
    // Only the announcements flag is on. The others read as disabled although they get the same
    // payload.
    getFeatureFlagResult: flag => ({
      enabled: flag === FeatureFlag.Announcements,
      payload: { announcements },
    }),
    reloadFeatureFlags: () => {},
  })
  // `act` lets React render the new feed before the test goes on.
  act(sendFlags)
}

beforeEach(() => {
  vi.clearAllMocks()
  // Set again before each test, because some tests replace this value with a skewed clock.
  clockSkew.mockReturnValue({ isClockSkewed: false, skewMs: 0 })
  vi.spyOn(webApp, 'useWebAppVersion').mockReturnValue({ latestVersion: null, isClientOutOfDate: false })
  getDefaultStore().set(userSessionDataAtom, { sessionUser: { id: 4 } })
})
// The flag source and update state live outside the rendered tree, so unmounting doesn't reset
// them.
afterEach(() => {
  setFeatureFlagSource(undefined)
  changeAppUpdateState({ step: 'none', version: null })
  vi.unstubAllGlobals()
})

function renderStack() {
  const element = (
    <>
      <AnnouncerRegion />
      <BannerStack />
      <main id="main-content" tabIndex={-1}>
        <h1 id="page-heading" tabIndex={-1}>
          Calls
        </h1>
      </main>
    </>
  )
  // The path matches any address, so the stack stays rendered when a test navigates away.
  const router = createMemoryRouter([{ path: '*', element }])
  const { unmount } = render(<RouterProvider router={router} />)
  return { router, unmount }
}

/** Returns the visible banner. The others are inert. */
const getVisibleBanner = () => document.querySelector('[data-slot]:not([inert])')
/**
 * Matches parts of the class names, because CSS modules may add to them. The result is undefined
 * if there is no stack at all.
 */
const isOpen = () => document.querySelector('[class*=stack]')?.matches('[class*=open]')
const getTitle = () => getVisibleBanner()?.querySelector('section')?.getAttribute('aria-label')
/**
 * Searches the visible slot only, since the hidden slots stay in the document with buttons of the
 * same names.
 */
const clickButton = (name: string) =>
  userEvent.click(within(getVisibleBanner() as HTMLElement).getByRole('button', { name }))
const getAnnouncement = (politeness: string) =>
  document.querySelector(`[aria-live=${politeness}]`)?.textContent

it('shows nothing without a banner, and no pager for a single one', () => {
  renderStack()
  expect(getVisibleBanner()).toBeNull()
  publish({ id: 'single' })
  expect(getTitle()).toBe('Info announcement: single')
  expect(screen.queryByRole('region', { name: 'Banners' })).toBeNull()
  expect(screen.queryByRole('button', { name: 'Next banner' })).toBeNull()
})

// The ranks are critical 9, clock skew 7, warning 3 and info 0, which gives the order expected
// below. Of the two warnings, the one that started later comes first.
it('pages from the most important banner to the least important, and starts again', async () => {
  clockSkew.mockReturnValue({ isClockSkewed: true, skewMs: 600_000 })
  renderStack()
  publish(
    { id: 'hint' },
    { id: 'old-warning', severity: 'warning', startsAt: '2025-01-01T00:00:00Z' },
    { id: 'new-warning', severity: 'warning', startsAt: '2025-02-01T00:00:00Z' },
    { id: 'outage', severity: 'critical' },
  )
  const next = screen.getByRole('button', { name: 'Next banner' })
  const titles = [getTitle()]
  for (let step = 0; step < 4; step++) {
    await userEvent.click(next)
    // The clock banner has no label on its section, so its slot id stands in for the title.
    titles.push(getTitle() ?? getVisibleBanner()?.getAttribute('data-slot'))
  }
  expect(titles).toEqual([
    'Critical announcement: outage',
    'clockSkew',
    'Warning announcement: new-warning',
    'Warning announcement: old-warning',
    'Info announcement: hint',
  ])
  expect(getVisibleBanner()?.getAttribute('aria-label')).toBe('Banner 5 of 5')
  // From index 4 of 5, the next step is (4 + 1 + 5) % 5 = 0, the first banner again.
  await userEvent.click(next)
  expect(getTitle()).toBe('Critical announcement: outage')
  // The longer timeout leaves room for an announcement that comes later than the default wait of
  // one second.
  await waitFor(() => expect(getAnnouncement('polite')).toBe('Banner 1 of 5'), { timeout: 3000 })
})

it('keeps its height while a call hides the only banner', () => {
  clockSkew.mockReturnValue({ isClockSkewed: true, skewMs: 600_000 })
  renderStack()
  act(() => mockCalls({ lena: {} }))
  // No banner is visible, yet the stack stays open, so the page doesn't move for the length of a
  // call.
  expect([getVisibleBanner(), isOpen()]).toEqual([null, true])
  act(clearMockCalls)
  expect([getVisibleBanner()?.getAttribute('data-slot'), isOpen()]).toEqual(['clockSkew', true])
})

it('closes with the only banner, also during a call', async () => {
  renderStack()
  publish({ id: 'single' })
  act(() => mockCalls({ lena: {} }))
  expect(isOpen()).toBe(true)
  // The announcement is visible during the call, so closing it is a decision of the user and not a
  // pause. Nothing is left to hold the height for.
  await clickButton('Dismiss announcement')
  expect(isOpen()).toBe(false)
  // `afterEach` doesn't remove calls, so a call left here would hide banners in later tests.
  act(clearMockCalls)
})

it('keeps its height while a check for updates hides the only banner, unless the user has closed it', async () => {
  mockShell()
  // Goes through one check that finds the same version again, and returns what was visible in the
  // middle of it.
  const check = () => {
    act(() => changeAppUpdateState({ step: 'checking', version: null }))
    const result = [getVisibleBanner(), isOpen()]
    act(() => changeAppUpdateState({ step: 'downloaded', version: '1.2.0' }))
    return result
  }
  renderStack()
  // The first check starts with no banner, so there is no height to keep. It ends with a banner,
  // which the second check hides while the stack stays open. After the dismissal, the third check
  // again starts with nothing shown.
  expect(check()).toEqual([null, false])
  expect(check()).toEqual([null, true])
  await clickButton('Remind me later')
  expect(check()).toEqual([null, false])
})

it('reads a critical announcement aloud once, and tracks each announcement once', async () => {
  // The spoken text loses the Markdown signs and line breaks, while the HTML tags stay as plain
  // characters. The visible text shows the Markdown as formatting and creates no element from the
  // HTML.
  const body = { en: 'All **calls** are\n\ndown. <b>Sorry</b>' }
  const first = renderStack()
  publish({ id: 'down', severity: 'critical', body }, { id: 'other', severity: 'critical' })
  await waitFor(() => expect(getAnnouncement('assertive')).toBe('down. All calls are down. <b>Sorry</b>'))
  expect((await screen.findAllByText('calls'))[0]?.tagName).toBe('STRONG')
  expect(getVisibleBanner()?.querySelector('b')).toBeNull()
  // Two steps lead to the other announcement and back. Neither this return nor the new mount below
  // may track the first one again.
  await userEvent.click(screen.getByRole('button', { name: 'Next banner' }))
  await userEvent.click(screen.getByRole('button', { name: 'Next banner' }))
  first.unmount()
  renderStack()
  const fields = { announcement_version: 1, severity: 'critical' }
  expect(track.mock.calls).toEqual([
    ['announcement_shown', { announcement_id: 'down', ...fields }],
    ['announcement_shown', { announcement_id: 'other', ...fields }],
  ])
})

it('hides a dismissed banner until its next version, and keeps the focus on the page', async () => {
  renderStack()
  publish({ id: 'first' }, { id: 'second' })
  await clickButton('Dismiss announcement')
  expect(getTitle()).toBe('Info announcement: second')
  // The focus moves in a mutation observer after the slot has changed, so the test has to wait for
  // it.
  await waitFor(() =>
    expect(document.activeElement).toBe(within(getVisibleBanner() as HTMLElement).getByRole('button')),
  )
  // Enter presses the dismiss button that has just received the focus. No banner is left then, so
  // the focus goes to the heading.
  await userEvent.keyboard('{Enter}')
  expect(getVisibleBanner()).toBeNull()
  await waitFor(() => expect(document.activeElement?.id).toBe('page-heading'))
  // Only the second announcement has a new version, so the first stays hidden.
  publish({ id: 'first' }, { id: 'second', version: 2 })
  expect(getTitle()).toBe('Info announcement: second')
})

it('keeps an announcement collapsed for this user only', async () => {
  renderStack()
  publish({ id: 'fold', severity: 'critical', body: { en: 'Details' } })
  expect(await screen.findByText('Details')).toBeDefined()
  await clickButton('Collapse announcement')
  expect(screen.queryByText('Details')).toBeNull()
  expect(screen.queryByRole('button', { name: 'Dismiss announcement' })).toBeNull()
  // The key joins the user id, the announcement id and its version.
  expect(JSON.parse(localStorage.getItem('announcements') ?? '')).toMatchObject({
    '4:fold@1': { collapsed: true },
  })
  act(() => getDefaultStore().set(userSessionDataAtom, { sessionUser: { id: 5 } }))
  expect(await screen.findByText('Details')).toBeDefined()
  publish({ id: 'another' })
  // The collapsed announcement has left the feed, but the entry of user 4 remains while user 5 is
  // signed in.
  expect(Object.keys(JSON.parse(localStorage.getItem('announcements') ?? ''))).toEqual([
    '4:fold@1',
    '5:another@1',
  ])
})

it('opens links to the app with the router, and others in a window without access to the page', async () => {
  // Returning null keeps the test from opening a real window.
  const openWindow = vi.spyOn(window, 'open').mockReturnValue(null)
  const { router } = renderStack()
  publish({ id: 'inside', cta: { label: { en: 'See' }, url: '/voicemails?new=1' } })
  await clickButton('See')
  expect(router.state.location.pathname + router.state.location.search).toBe('/voicemails?new=1')
  // Replaces the first announcement, so the button of the new one is in the visible slot.
  publish({ id: 'outside', cta: { label: { en: 'Read' }, url: 'https://help.vantri.example/' } })
  await clickButton('Read')
  expect(openWindow).toHaveBeenCalledWith('https://help.vantri.example/', '_blank', 'noopener,noreferrer')
  expect(track).toHaveBeenLastCalledWith(
    'announcement_cta_clicked',
    expect.objectContaining({ announcement_id: 'outside' }),
  )
})
