import { beforeEach, expect, it, vi } from 'vitest'
import { type DeskPhone, type DeskPhoneModule, DeskPhones } from './desk-phones'

const UNSUPPORTED = 7
const caller = { name: 'Ann', number: '204' }

/** Creates a device that records all calls of its methods, and fails on demand. */
function createDevice() {
  const calls: unknown[][] = []
  const failures = new Map<string, string>()
  const listeners = new Map<string, (first: number, second: number) => void>()
  const record =
    (name: string) =>
    async (...values: unknown[]) => {
      calls.push([name, ...values])
      const failure = failures.get(name)
      if (failure) throw new Error(failure)
    }
  const device: DeskPhone = {
    getSupportedFeaturesAsync: record('features'),
    RegEvent: (name, listener) => void listeners.set(name, listener),
    setHidWorkingStateAsync: record('set state'),
    setRingAsync: record('set ring'),
    setOffHookAsync: record('set off-hook'),
    setMuteAsync: record('set mute'),
    setHoldAsync: record('set hold'),
    incomingCallAsync: record('incoming'),
    outgoingCallAsync: record('outgoing'),
    ringBackCallAsync: record('ring back'),
    answerCallAsync: record('answer'),
    holdCallAsync: record('hold'),
    resumeCallAsync: record('resume'),
    muteCallAsync: record('mute'),
    unmuteCallAsync: record('unmute'),
    terminateCallAsync: record('terminate'),
  }
  const press = (name: string, first: number, second: number) => listeners.get(name)?.(first, second)
  return { device, calls, failures, press }
}

function start({
  load,
  applicationKey = 'key',
}: {
  load?: () => DeskPhoneModule
  applicationKey?: string
} = {}) {
  const handlers = new Map<string, (...values: unknown[]) => unknown>()
  let attach = (_device: DeskPhone) => {}
  const sdk = {
    getSDKVersionAsync: async () => '1',
    RegEvent: (_name: 'attach', listener: typeof attach) => {
      attach = listener
    },
    disposeAsync: vi.fn(async () => {}),
  }
  const module: DeskPhoneModule = {
    initSdk: async () => sdk,
    HidWorkState: { STD_HID: 3 },
    CallReturn: { CALL_RETRUN_OPERATION_NOT_SUPPORT: UNSUPPORTED },
  }
  const context = {
    load: load ?? (() => module),
    applicationKey,
    registerHandler: (name: string, handler: unknown) =>
      handlers.set(name, (...values) => Reflect.apply(Object(handler), null, values)),
    removeHandler: (name: string) => handlers.delete(name),
    sendToPage: vi.fn(),
    report: vi.fn(),
    warnOfMissingModule: vi.fn(),
  }
  const phones = new DeskPhones(context)
  const sendMessage = (name: string, ...values: unknown[]) => handlers.get(`yealink-web-${name}`)?.(...values)
  return {
    phones,
    context,
    handlers,
    sendMessage,
    sdk,
    attach: async (device: DeskPhone) => attach(device),
  }
}

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

it('resets a device, reports the calls to it and forwards its buttons', async () => {
  const { phones, context, sendMessage, attach } = start()
  const { device, calls, press } = createDevice()
  await phones.start()
  await attach(device)
  await vi.waitFor(() => expect(context.sendToPage).toHaveBeenCalledWith('yealink-device-attached'))
  expect(calls).toEqual([
    ['features'],
    ['set state', 3],
    ['set ring', false],
    ['set off-hook', false],
    ['set mute', false],
    ['set hold', false],
  ])
  calls.length = 0
  await sendMessage('incoming-call', 5, caller)
  await sendMessage('call-ringing', true, 5)
  await sendMessage('call-ringing', false, 5)
  await sendMessage('call-started', 5)
  await sendMessage('call-hold-changed', true, 5, caller)
  await sendMessage('call-hold-changed', false, 5, caller)
  await sendMessage('call-mute-changed', true, 5)
  await sendMessage('call-mute-changed', false, 5)
  await sendMessage('call-terminated', 5)
  await sendMessage('outbound-call', 6, caller)
  expect(calls).toEqual([
    ['incoming', 5, caller],
    ['ring back', 5],
    ['answer', 5],
    ['hold', 5, caller],
    ['resume', 5],
    ['mute', 5],
    ['unmute', 5],
    ['terminate', 5],
    ['outgoing', 6, caller],
  ])
  const log = vi.mocked(console.warn).mock.calls.join('\n')
  expect(log).toContain('Yealink - IncomingCall, cid: 5, caller: 204\n')
  expect(log).toContain('Yealink - CallMuteChanged, mute: true, cid: 5\n')
  press('btnPress', 2, 1)
  press('callAction', 5, 4)
  expect(context.sendToPage.mock.calls.slice(1)).toEqual([
    ['yealink-device-btn-press', 2, 1],
    ['yealink-device-call-action', 5, 4],
  ])
})

it('forwards each key press once after a device has attached again', async () => {
  const { phones, context, attach } = start()
  const [first, second] = [createDevice(), createDevice()]
  await phones.start()
  for (const { device } of [first, second]) await attach(device)
  await vi.waitFor(() => expect(context.sendToPage.mock.calls).toHaveLength(2))
  for (const { press } of [first, second]) press('btnPress', 2, 1)
  expect(context.sendToPage.mock.calls.slice(2)).toEqual([['yealink-device-btn-press', 2, 1]])
})

it('reports an error once for each return code, and no unsupported operation', async () => {
  const { phones, context, sendMessage, attach } = start()
  const { device, failures } = createDevice()
  await phones.start()
  await attach(device)
  const fail = async (message: string) => {
    failures.set('hold', message)
    await sendMessage('call-hold-changed', true, 5, caller)
  }
  for (const code of [12, 12, UNSUPPORTED, 13]) await fail(`got native sdk call exception ${code}`)
  await fail('gone')
  await fail('gone')
  expect(context.report.mock.calls.map(([, { extra }]) => extra.call_return_code)).toEqual([
    12,
    13,
    undefined,
    undefined,
  ])
})

it('keeps the message handlers of a device whose reset fails, but ignores its buttons', async () => {
  const { phones, context, handlers, attach } = start()
  const { device, failures } = createDevice()
  failures.set('set mute', 'stuck')
  await phones.start()
  await attach(device)
  await vi.waitFor(() => expect(context.report).toHaveBeenCalledOnce())
  expect([handlers.size, context.sendToPage.mock.calls]).toEqual([8, []])
})

it('runs without the module or without a key', async () => {
  const missing = start({
    load: () => {
      throw Object.assign(new Error('not there'), { code: 'ENOENT' })
    },
  })
  await missing.phones.start()
  expect(missing.context.warnOfMissingModule).toHaveBeenCalledOnce()
  expect(missing.context.report.mock.calls[0]?.[1].fingerprint).toEqual(['yealink', 'sdk-load', 'ENOENT'])

  const load = vi.fn()
  await start({ load, applicationKey: '' }).phones.start()
  expect(load).not.toHaveBeenCalled()
})

it('removes all handlers when it stops, even if the module fails', async () => {
  const { phones, handlers, sdk, attach } = start()
  await phones.start()
  await attach(createDevice().device)
  sdk.disposeAsync.mockRejectedValue(new Error('stuck'))
  await phones.stop()
  await phones.stop()
  expect([handlers.size, sdk.disposeAsync.mock.calls.length]).toEqual([0, 1])
})

it('logs no typed digits', async () => {
  const lines = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { phones, attach } = start()
  const { device, press } = createDevice()
  await phones.start()
  await attach(device)
  await vi.waitFor(() => {
    lines.mockClear()
    for (const button of [18, 2]) press('btnPress', button, 1)
    expect(lines.mock.calls.map(([line]) => /btnType: ([^,]*)/.exec(line)?.[1])).toEqual(['a digit', '2'])
  })
})
