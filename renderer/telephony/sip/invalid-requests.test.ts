import { UserAgent } from 'sip.js'
import { expect, it, vi } from 'vitest'
import { handleInvalidRequests } from './invalid-requests'

const uri = UserAgent.makeURI('sip:anna@pbx.example')

function receive(headers: Record<string, string>, address = 'sip:anna@pbx.example') {
  if (!uri) throw new Error('No address.')
  const onInvite = vi.fn()
  const userAgent = new UserAgent({
    uri,
    contactName: 'anna',
    sendInitialProvisionalResponse: false,
    logBuiltinEnabled: false,
    transportOptions: { server: 'wss://pbx.example' },
    delegate: { onInvite },
  })
  const send = vi.spyOn(userAgent.transport, 'send').mockResolvedValue()
  vi.spyOn(userAgent.transport, 'connect').mockResolvedValue()
  handleInvalidRequests(userAgent)
  void userAgent.start()
  const lines = Object.entries({
    Via: 'SIP/2.0/WSS pbx.invalid;branch=z9hG4bK1',
    From: '"Jane" <sip:1@pbx.example>;tag=a',
    To: '<sip:anna@pbx.example>',
    'Call-ID': 'c',
    CSeq: '1 INVITE',
    Contact: '<sip:pbx@pbx.invalid>',
    'Content-Length': '0',
    ...headers,
  }).map(([name, value]) => `${name}: ${value}`)
  userAgent.transport.onMessage?.([`INVITE ${address} SIP/2.0`, ...lines, '', ''].join('\r\n'))
  const responses = send.mock.calls.map(([response]) => response)
  void userAgent.stop()
  return { isAccepted: onInvite.mock.calls.length > 0, responses }
}

it.each([
  ['a caller with an unknown address', { From: '"Jane" <unknown:+12025550199>;tag=a' }],
  ['a broken contact', { Contact: '<sip:pbx@' }],
])('rejects an INVITE with %s immediately', (_what, headers) => {
  const { isAccepted, responses } = receive(headers)
  expect(isAccepted).toBe(false)
  expect(responses).toHaveLength(1)
  expect(responses[0]).toMatch(
    /^SIP\/2\.0 400 .*\r\nVia: .*branch=z9hG4bK1\r\nFrom: .*\r\nTo: .*;tag=\S+\r\nCall-ID: c\r\nCSeq: 1 INVITE\r\n/,
  )
})

it('rejects an INVITE to an address with an unknown scheme', () => {
  const { isAccepted, responses } = receive({}, 'tel:+12025550199')
  expect(isAccepted).toBe(false)
  expect(responses).toEqual([expect.stringMatching(/^SIP\/2\.0 416 /)])
})

it.each([
  ['"Jane" <sip:+12025550199@pbx.example>;tag=a', '"Jane" <sip:+12025550199@pbx.example>;tag=a'],
  ['"Jane" <tel:+12025550199>;tag=a', '"Jane" <sip:+12025550199@pbx.example>;tag=a'],
  ['<tel:0199;phone-context=+1202>;tag=a', '<sip:0199@pbx.example>;tag=a'],
  ['tel:+12025550199;tag=a', 'sip:+12025550199@pbx.example;tag=a'],
])('passes an INVITE from %s to the phone', (From, from) => {
  const { isAccepted, responses } = receive({ From })
  expect(isAccepted).toBe(true)
  expect(responses).toEqual([expect.stringMatching(/^SIP\/2\.0 100 /)])
  expect(responses[0]).toContain(`\r\nFrom: ${from}\r\n`)
})
