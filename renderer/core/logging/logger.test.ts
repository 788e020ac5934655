/*
 * Follows a message through `Logger` to its three destinations: the console, crash reports and the
 * user's cloud log. The console and the log shipper are replaced by arrays, and crash reports are
 * watched with spies. The clock stands still at `NOW`, so the time in each output can be compared
 * exactly.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import * as crashReports from './crash-reports'
import * as logShipping from './log-shipping'
import { Logger } from './logger'

const NOW = '2026-01-02T03:04:05.678Z'
const shipped: string[] = []
/** The console output without colors. */
const printed: string[] = []

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(NOW) })
  shipped.length = 0
  printed.length = 0
  vi.spyOn(console, 'log').mockImplementation(line => {
    // biome-ignore lint/suspicious/noControlCharactersInRegex: the pattern removes them
    printed.push(line.replace(/\x1b\[\d+m|\x08/g, ''))
  })
  // Puts the stream name before each line, so a test sees both what was sent and to which user's
  // log.
  vi.spyOn(logShipping, 'getLogShipper').mockImplementation(stream => ({
    log: line => void shipped.push(`${stream}: ${line}`),
    flush: async () => void shipped.push(`${stream} flushed`),
  }))
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

it('prints all messages, and sends those of a known user to the cloud, except debug messages', async () => {
  const logger = new Logger('Phone', { pbxId: 7, userId: 42 })
  logger.debug('Dialing')
  // `patient` is printed but not sent, because only listed keys such as `extensionId` pass
  // `formatLogFields`.
  logger.info('Connected', { extensionId: 12, patient: 'José' })
  new Logger('Phone').warn('No user is signed in')
  await logger.flush()
  expect(printed).toEqual([
    ` DEBUG  Phone: [${NOW}] Dialing`,
    ` INFO  Phone: [${NOW}] Connected {\n  "extensionId": 12,\n  "patient": "José"\n}`,
    ` WARN  Phone: [${NOW}] No user is signed in`,
  ])
  expect(shipped).toEqual([
    `pbx/7/user/42/user.log: ${NOW} | Phone | INFO | session_id=${crashReports.getSessionId()} | Connected | extensionId=12`,
    'pbx/7/user/42/user.log flushed',
  ])
})

// An `Error` is passed on as it is. Otherwise a new one is built from the `message` of the object,
// converted to a string, or else from the log message.
it.each([
  ['an error', new TypeError('boom'), 'boom'],
  ['the message of an object', { message: 42 }, '42'],
  ['the log message', undefined, 'Failed'],
])('reports %s', (_what, error, message) => {
  const capture = vi.spyOn(crashReports, 'captureException')
  new Logger('Phone').error('Failed', error, { attempt: 1 })
  expect(capture).toHaveBeenCalledWith(expect.objectContaining({ message }), {
    extra: { attempt: 1, timestamp: NOW },
  })
})

it('adds warnings to the next crash report', () => {
  const addBreadcrumb = vi.spyOn(crashReports, 'addBreadcrumb')
  new Logger('Phone').warn('Slow', { ms: 900 })
  // Unlike the cloud log, crash reports don't select keys, so `ms` is kept.
  expect(addBreadcrumb).toHaveBeenCalledWith({
    level: 'warning',
    category: 'Phone',
    message: 'Slow',
    data: { ms: 900, timestamp: NOW },
  })
})

it('hides phone numbers in crash reports, but not in the console', () => {
  const addBreadcrumb = vi.spyOn(crashReports, 'addBreadcrumb')
  const capture = vi.spyOn(crashReports, 'captureException')
  const logger = new Logger('Phone')
  // Both values contain the same number, but keys that end in `Uuid` or `Id` are exempt from
  // masking, so only `number` changes.
  const data = { number: '+12025550143', callUuid: '12025550143' }
  const reported = { ...data, number: '[digits]', timestamp: NOW }
  logger.info('Unblocked (202) 555-0143', data)
  logger.error('Failed', { message: 'No line to 2025550143' }, data)
  expect(printed[0]).toContain('Unblocked (202) 555-0143')
  expect(addBreadcrumb).toHaveBeenCalledWith(
    expect.objectContaining({ message: 'Unblocked [digits]', data: reported }),
  )
  // The object is no `Error`, so its message is masked while the new exception is built.
  expect(capture).toHaveBeenCalledWith(expect.objectContaining({ message: 'No line to [digits]' }), {
    extra: reported,
  })
})

it('does not throw for data that cannot be serialized', () => {
  const circle: Record<string, unknown> = {}
  circle.self = circle
  // The logger has an owner, so the call also takes the path to the cloud. There `self` is no
  // listed key and is left out before its value is read.
  new Logger('Phone', { pbxId: 7, userId: 42 }).info('Odd', circle)
  expect(printed).toEqual([expect.stringContaining('Odd (self: TypeError')])
})
