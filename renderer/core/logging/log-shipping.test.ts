import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { CloudLogRequest } from './client/cloud-log-worker'

const HOUR_MS = 3_600_000
const STREAM = 'pbx/7/user/42/user.log'

/** The batches that the mocked cloud service received, and the errors for its next responses. */
const batches: Extract<CloudLogRequest, { task: 'put' }>['events'][] = []
let putErrors: unknown[]
let createErrors: unknown[]
const renewCredentials = vi.fn()
const createStream = vi.fn()

class FakeClient {
  ask = async (request: CloudLogRequest) => {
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
  const { deployment } = await import('../platform/deployment')
  deployment.cloudLog.production.logGroup = 'pages'
  captureException = vi.spyOn(await import('./crash-reports'), 'captureException')
  const { getLogShipper } = await import('./log-shipping')
  const shipper = getLogShipper(STREAM)
  if (!shipper) throw new Error('The deployment has no log.')
  return shipper
}
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms)
const lines = () => batches.map(batch => batch.map(({ message }) => message))

it('sends log lines every ten seconds, sorted by time', async () => {
  const shipper = await openShipper()
  const now = Date.now()
  shipper.log('later')
  vi.setSystemTime(now - 5000)
  shipper.log('earlier')
  vi.setSystemTime(now)
  await wait(13_000)
  expect(batches).toEqual([
    [
      { message: 'earlier', timestamp: now - 5000 },
      { message: 'later', timestamp: now },
    ],
  ])
  shipper.log('more')
  await shipper.flush()
  expect(lines().at(-1)).toEqual(['more'])
  expect(createStream).toHaveBeenCalledOnce()
})

it('buffers the latest ten thousand lines, and respects the maximum batch size', async () => {
  const shipper = await openShipper()
  for (let line = 0; line < 12_000; line++) shipper.log(`${line}`.padStart(174, '.'))
  await wait(13_000)
  expect([lines()[0]?.length, lines()[0]?.[0]?.replaceAll('.', '')]).toEqual([5000, '2000'])
  await wait(10_000)
  expect(lines().map(batch => batch.length)).toEqual([5000, 5000])
})

it('truncates long lines without splitting a character', async () => {
  const shipper = await openShipper()
  shipper.log('é'.repeat(150_000))
  await wait(13_000)
  const [message = ''] = lines()[0] ?? []
  expect(message).toMatch(/^é+\.\.\.$/)
  expect(new TextEncoder().encode(message).length).toBe(249_973)
})

const answered = { $metadata: {} }

it.each([
  ['a request without a response', [new TypeError('Failed to fetch')], [['line']], 0],
  ['a busy service', [{ name: 'ThrottlingException', ...answered }], [['line']], 0],
  [
    'two failures',
    [
      { name: 'Other', ...answered },
      { name: 'Other', ...answered },
    ],
    [['line']],
    0,
  ],
  ['three failures', Array(3).fill({ name: 'Other', ...answered }), [], 1],
  ['a rejected batch', [{ __type: 'ValidationException', ...answered }], [], 1],
  ['a batch that was already accepted', [{ name: 'DataAlreadyAcceptedException', ...answered }], [], 0],
  [
    'a wrong clock',
    [{ name: 'InvalidSignatureException', message: 'Signature expired: x', ...answered }],
    [['line']],
    0,
  ],
])('retries or drops the lines after %s', async (_what, errors, arrived, reports) => {
  const shipper = await openShipper()
  putErrors = [...errors]
  shipper.log('line')
  await wait(60_000)
  expect(lines()).toEqual(arrived)
  expect(captureException).toHaveBeenCalledTimes(reports)
})

it('retries immediately with new credentials if the old ones have expired', async () => {
  const shipper = await openShipper()
  putErrors = [{ name: 'ExpiredTokenException', ...answered }]
  shipper.log('line')
  await wait(13_000)
  expect([renewCredentials.mock.calls.length, lines()]).toEqual([1, [['line']]])
})

it('buffers lines for an hour without a network', async () => {
  const shipper = await openShipper()
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  putErrors = Array(1000).fill({ name: 'Other', ...answered })
  shipper.log('old')
  await wait(HOUR_MS)
  shipper.log('new')
  await wait(30_000)
  expect(warnings).toContain('CloudWatch: dropping 1 logs, unsendable for over 3600000ms')
  onLine.mockReturnValue(true)
  putErrors = []
  await wait(20_000)
  expect(lines()).toEqual([['new']])
})

it('keeps the lines and retries if creating the log stream fails', async () => {
  const shipper = await openShipper()
  createErrors = [{ name: 'ServiceUnavailableException', ...answered }]
  shipper.log('line')
  await wait(30_000)
  expect([createStream.mock.calls.length, lines()]).toEqual([2, [['line']]])
})
