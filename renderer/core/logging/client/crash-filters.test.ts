/*
 * Checks the filters for errors, bots and trace rates, together with the scrubbing of breadcrumbs.
 * Most functions depend on their arguments alone, but `traceSampler` also reads the API
 * environment and the user agent, so its test sets both.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { setApiEnvironment } from '../../platform/environment'
import { scrubReplayEvent, scrubUiBreadcrumb } from './breadcrumb-scrub'
import { isBotUserAgent, shouldIgnoreError, traceSampler } from './crash-filters'

// A user agent that stays mocked as a bot would turn the expected rates of later rows into 0.
afterEach(() => vi.restoreAllMocks())

// Near misses show how strict each rule is: text after the close code, or a prefix before "Failed
// to fetch", keeps an error reportable.
it.each([
  ['WebSocket closed pbx.vantri.example:7443 (code: 1006)', true],
  ['WebSocket closed pbx.vantri.example:7443 (code: 1000)', false],
  ['WebSocket closed pbx.vantri.example:7443 (code: 1006) again', false],
  ['Failed to fetch dynamically imported module', true],
  ['TypeError: Failed to fetch', false],
  ['ResizeObserver loop completed with undelivered notifications.', true],
  ["Cannot read properties of undefined (reading 'showChatButton')", true],
  ["Cannot read properties of undefined (reading 'name')", false],
])('ignores the error "%s": %s', (text, isIgnored) => {
  expect(shouldIgnoreError(text)).toBe(isIgnored)
})

it.each([
  ['Mozilla/5.0 (X11; Linux x86_64) HeadlessChrome/140.0.0.0', true],
  ['a web Spider', true],
  ['Spiderweb/1.0', false],
  ['', false],
])('recognizes the user agent "%s" as a bot: %s', (text, isBot) => {
  expect(isBotUserAgent(text)).toBe(isBot)
})

// In production, an operation without its own rate gets 0. `production_uk` matches neither
// environment case, so even page loads get 0 there.
it.each([
  ['staging', 'anything', 1],
  ['production', 'pageload', 0.01],
  ['production', 'navigation', 0.005],
  ['production', 'vantri.flow', 0.1],
  ['production', 'http.client', 0],
  ['production_uk', 'pageload', 0],
] as const)('in %s, traces the operation %s with the rate %d', (environment, operation, sampleRate) => {
  setApiEnvironment(environment)
  const span = { attributes: { 'sentry.op': operation } }
  expect(traceSampler(span)).toBe(sampleRate)
  // The bot check comes before the environment, so even the staging rate of 1 drops to 0.
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Googlebot')
  expect(traceSampler(span)).toBe(0)
})

// The label in the second row contains a line break and `"]`, so the scrubber must not stop at the
// first closing quote. Attributes such as `name` stay readable.
it.each([
  ['button[aria-label="Call Jane Roe"][type="button"]', 'button[aria-label="[Filtered]"][type="button"]'],
  ['nav > a[title="Jane\n"] Roe"] > img[alt="Jane"]', 'nav > a[title="[Filtered]"] > img[alt="[Filtered]"]'],
  ['input[name="phone"][data-id="7"]', 'input[name="phone"][data-id="7"]'],
])('hides the labels in %s', (message, scrubbed) => {
  const breadcrumb = { category: 'ui.click', message }
  expect(scrubUiBreadcrumb(breadcrumb).message).toBe(scrubbed)
  const recorded = { type: 5, data: { tag: 'breadcrumb', payload: breadcrumb } }
  expect(scrubReplayEvent(recorded).data.payload.message).toBe(scrubbed)
})

it('does not change other breadcrumbs and events', () => {
  // The message looks like a selector with a label, but it stays because the category doesn't
  // start with `ui.`.
  const breadcrumb = { category: 'Phone', message: 'a[title="x"]' }
  const event = { type: 3, data: { source: 0 } }
  expect([scrubUiBreadcrumb(breadcrumb), scrubReplayEvent(event)]).toEqual([breadcrumb, event])
})
