import { UserAgent } from 'sip.js'
import { expect, it, vi } from 'vitest'
import { rejectInvalidInvites } from './invalid-invites'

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
  rejectInvalidInvites(userAgent)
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
  ['a caller without a SIP address', { From: '"Jane" <tel:+12025550199>;tag=a' }],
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

it('passes every other INVITE to the phone', () => {
  const { isAccepted, responses } = receive({})
  expect(isAccepted).toBe(true)
  expect(responses.every(response => response.startsWith('SIP/2.0 1'))).toBe(true)
})
