/*
 * Runs the log shipper against a fake cloud client and a fake clock. A test opens a new shipper,
 * logs lines, moves the time forward and compares the batches that arrived. Errors wait in
 * `createErrors` and `putErrors`, and a request of the matching kind takes one from the front, so
 * the length of a queue sets how many requests fail.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { CloudLogRequest } from './client/cloud-log-worker'

const HOUR_MS = 3_600_000
const STREAM = 'pbx/7/user/42/user.log'

/** The batches that the mocked cloud service received. */
const batches: Extract<CloudLogRequest, { task: 'put' }>['events'][] = []
/** The errors with which the mocked cloud service rejects the next requests. */
let putErrors: unknown[]
let createErrors: unknown[]
const renewCredentials = vi.fn()
const createStream = vi.fn()

/**
 * Has no `isBroken`, which the shipper reads as false, so one client serves a whole test. Calls
 * are counted before an error is thrown, so failed attempts count too.
 */
class FakeClient {
  send = async (request: CloudLogRequest) => {
    if (request.task === 'ensureStream') {
      createStream()
      if (createErrors.length > 0) throw createErrors.shift()
    } else {
      if (request.renewsCredentials) renewCredentials()
      if (putErrors.length > 0) throw putErrors.shift()
      batches.push(request.events)
    }
  }
}

let warnings: string[]
let captureException: ReturnType<typeof vi.fn>

beforeEach(() => {
  // The shipper module keeps its client and its shippers in module state. Without a reset, the
  // next test would get the old shipper of `STREAM`, whose stream already exists.
  vi.resetModules()
  vi.useFakeTimers({ now: new Date('2026-01-02T03:04:05Z') })
  vi.doMock('./client/cloud-log-client', () => ({ CloudLogClient: FakeClient }))
  batches.length = 0
  putErrors = []
  createErrors = []
  warnings = []
  vi.spyOn(console, 'warn').mockImplementation(text => void warnings.push(text))
})
afterEach(() => {
  vi.doUnmock('./client/cloud-log-client')
  vi.clearAllMocks()
  vi.restoreAllMocks()
  vi.useRealTimers()
})

/** Creates a log shipper in a deployment with a cloud log. */
async function openShipper() {
  // Must be imported after the reset, to change the same object that the shipper module reads.
  // Without a `logGroup`, `getLogShipper` returns undefined.
  const { deployment } = await import('../platform/deployment')
  deployment.cloudLog.production.logGroup = 'pages'
  captureException = vi.spyOn(await import('./crash-reports'), 'captureException')
  const { getLogShipper } = await import('./log-shipping')
  const shipper = getLogShipper(STREAM)
  if (!shipper) throw new Error('The deployment has no log.')
  return shipper
}
/**
 * The asynchronous variant lets promises settle between timers. The shipper needs that, as it
 * starts its next timer only after a send has ended.
 */
const advanceTime = (ms: number) => vi.advanceTimersByTimeAsync(ms)
const getSentLines = () => batches.map(batch => batch.map(({ message }) => message))

it('sends log lines every ten seconds, sorted by time', async () => {
  const shipper = await openShipper()
  const now = Date.now()
  shipper.log('later')
  vi.setSystemTime(now - 5000)
  shipper.log('earlier')
  vi.setSystemTime(now)
  // Covers the interval of ten seconds and the wait for an idle page before the first request.
  await advanceTime(13_000)
  expect(batches).toEqual([
    [
      { message: 'earlier', timestamp: now - 5000 },
      { message: 'later', timestamp: now },
    ],
  ])
  shipper.log('more')
  await shipper.flush()
  expect(getSentLines().at(-1)).toEqual(['more'])
  expect(createStream).toHaveBeenCalledOnce()
})

it('buffers the latest ten thousand lines, and respects the maximum batch size', async () => {
  const shipper = await openShipper()
  // A line counts as 174 + 26 = 200 bytes, so 5000 lines fill a batch of 1,000,000 bytes exactly.
  // The buffer drops the oldest 2000 of the 12,000 lines, which makes `2000` the first one sent.
  for (let line = 0; line < 12_000; line++) shipper.log(`${line}`.padStart(174, '.'))
  await advanceTime(13_000)
  expect([getSentLines()[0]?.length, getSentLines()[0]?.[0]?.replaceAll('.', '')]).toEqual([5000, '2000'])
  await advanceTime(10_000)
  expect(getSentLines().map(batch => batch.length)).toEqual([5000, 5000])
})

it('truncates long lines without splitting a character', async () => {
  const shipper = await openShipper()
  shipper.log('é'.repeat(150_000))
  await advanceTime(13_000)
  const [message = ''] = getSentLines()[0] ?? []
  expect(message).toMatch(/^é+\.\.\.$/)
  // The cut at 249,974 - 3 = 249,971 bytes falls inside a two-byte `é`. The decoder omits that
  // half, which leaves 249,970 bytes plus three for the dots.
  expect(new TextEncoder().encode(message).length).toBe(249_973)
})

const withResponse = { $metadata: {} }

it.each([
  ['a request without a response', [new TypeError('Failed to fetch')], [['line']], 0],
  ['a busy service', [{ name: 'ThrottlingException', ...withResponse }], [['line']], 0],
  [
    'two failures',
    [
      { name: 'Other', ...withResponse },
      { name: 'Other', ...withResponse },
    ],
    [['line']],
    0,
  ],
  ['three failures', Array(3).fill({ name: 'Other', ...withResponse }), [], 1],
  ['a rejected batch', [{ __type: 'ValidationException', ...withResponse }], [], 1],
  ['a batch that was already accepted', [{ name: 'DataAlreadyAcceptedException', ...withResponse }], [], 0],
  [
    'a wrong clock',
    [{ name: 'InvalidSignatureException', message: 'Signature expired: x', ...withResponse }],
    [['line']],
    0,
  ],
])('retries or drops the lines after %s', async (_what, errors, expectedLines, reports) => {
  const shipper = await openShipper()
  putErrors = [...errors]
  shipper.log('line')
  // Leaves time for at least three sends, so a line that fails twice still arrives, while a third
  // failure drops and reports it.
  await advanceTime(60_000)
  expect(getSentLines()).toEqual(expectedLines)
  expect(captureException).toHaveBeenCalledTimes(reports)
})

it('retries immediately with new credentials if the old ones have expired', async () => {
  const shipper = await openShipper()
  putErrors = [{ name: 'ExpiredTokenException', ...withResponse }]
  shipper.log('line')
  // Too short for a second interval, so the line can only arrive through the retry within the same
  // send.
  await advanceTime(13_000)
  expect([renewCredentials.mock.calls.length, getSentLines()]).toEqual([1, [['line']]])
})

it('buffers lines for an hour without a network', async () => {
  const shipper = await openShipper()
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  // While the browser is offline, these errors count as temporary. Otherwise the third one would
  // drop the line, as in the table above.
  putErrors = Array(1000).fill({ name: 'Other', ...withResponse })
  shipper.log('old')
  await advanceTime(HOUR_MS)
  shipper.log('new')
  // The hour counts from the first failed send, not from the call of `log`, so `old` expires only
  // within these 30 seconds. `new` has its own start and stays.
  await advanceTime(30_000)
  expect(warnings).toContain('CloudWatch: dropping 1 logs, unsendable for over 3600000ms')
  onLine.mockReturnValue(true)
  putErrors = []
  await advanceTime(20_000)
  expect(getSentLines()).toEqual([['new']])
})

it('keeps the lines and retries if creating the log stream fails', async () => {
  const shipper = await openShipper()
  createErrors = [{ name: 'ServiceUnavailableException', ...withResponse }]
  shipper.log('line')
  await advanceTime(30_000)
  // The stream counts as created only after its request succeeds, so the second send asks for it
  // again.
  expect([createStream.mock.calls.length, getSentLines()]).toEqual([2, [['line']]])
})
