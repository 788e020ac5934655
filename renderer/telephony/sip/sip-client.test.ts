/*
 * Runs a `SipClient` with the real SIP library over a fake WebSocket, so the tests can read the
 * SIP messages that it sends and answer as the PBX. `connect` creates a client with an open
 * socket, `startCall` adds an outgoing call that rings, and `connectCall` has it answered. A test
 * then cuts the connection, moves the clock or sends a message, and examines what was sent and
 * which call states were collected in `states`. Clients and states are reset after each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Logger } from '@/core/logging/logger'
import { SipClient } from './sip-client'

/** Mocks the audio connection. */
vi.mock('./call-media', () => ({
  CallMedia: class {
    /** Takes a moment, as in a browser. */
    setDescription = () => new Promise(resolve => setTimeout(resolve))
    getDescription = async () => ({ body: 'v=0\r\n', contentType: 'application/sdp' })
    /**
     * Accepts every content type, so that the short bodies of these tests pass as audio
     * descriptions.
     */
    hasDescription = () => true
    close = () => {}
  },
}))

/** Mocks the connection to the PBX. */
class FakeSocket extends EventTarget {
  /**
   * The numbers are those of a real WebSocket: 0 while connecting, 1 when open and 3 when closed.
   */
  static readonly OPEN = 1
  readyState = 0
  readonly sent: string[] = []

  constructor() {
    super()
    sockets.push(this)
    // Opens in a later task, because nobody could have added a listener to the socket during its
    // construction. While timers are faked, it opens only when the clock is moved.
    setTimeout(() => {
      this.readyState = FakeSocket.OPEN
      this.dispatchEvent(new Event('open'))
    })
  }

  send(message: string): void {
    this.sent.push(message)
  }
  close(): void {
    this.readyState = 3
    this.dispatchEvent(new CloseEvent('close'))
  }

  /**
   * Finds requests only, in the order in which they were sent. Responses start with the SIP
   * version instead of a method.
   */
  find(method: string): string[] {
    return this.sent.filter(message => message.startsWith(`${method} `))
  }
  receive(message: string): void {
    this.dispatchEvent(new MessageEvent('message', { data: message }))
  }
  /**
   * Answers a request of the client. The copied headers let the library assign the response to its
   * request. The tag `pbx` identifies the PBX's side of the call, and `request` must use the same
   * one.
   */
  respond(request: string, status: string, body = ''): void {
    const headers = ['Via', 'From', 'Call-ID', 'CSeq'].map(name => `${name}: ${getHeader(request, name)}`)
    const to = `To: ${getHeader(request, 'To').replace(/;tag=.*/, '')};tag=pbx`
    this.receive([`SIP/2.0 ${status}`, ...headers, to, ...PBX_HEADERS, '', body].join('\r\n'))
  }
  /** Receives a request of the remote party in the call that this INVITE has started. */
  request(invite: string, method: string, body = ''): void {
    // `From` and `To` are swapped compared with the INVITE, because the remote party is the sender
    // here. Together with the Call-ID, their tags select the call. The event and subscription
    // headers only matter for a NOTIFY.
    const headers = [
      `${method} sip:anna@app.invalid SIP/2.0`,
      'Via: SIP/2.0/WSS pbx.invalid;branch=z9hG4bKpbx',
      `From: ${getHeader(invite, 'To')};tag=pbx`,
      `To: ${getHeader(invite, 'From')}`,
      `Call-ID: ${CALL_UUID}`,
      `CSeq: 1 ${method}`,
      'Event: refer',
      'Subscription-State: terminated',
      'Content-Type: message/sipfrag',
      `Content-Length: ${body.length}`,
    ]
    this.receive([...headers, '', body].join('\r\n'))
  }
}

/**
 * Added to each response regardless of its status. The request for a password only has a meaning
 * in a 407.
 */
const PBX_HEADERS = [
  'Contact: <sip:pbx@pbx.invalid>',
  'Content-Type: application/sdp',
  'Proxy-Authenticate: Digest realm="pbx", nonce="1", qop="auth", algorithm=MD5',
]
const CALL_UUID = '7d3f8a52-94c1-4a0e-8f0b-2c6b5d1e9a37'

const logger: Logger = Object.assign(Object.create(null), {
  debug: vi.fn(),
  info: vi.fn(),
  warn: vi.fn(),
  error: vi.fn(),
})

/**
 * In the order of their creation, so the last one belongs to the newest client.
 */
const sockets: FakeSocket[] = []
let clients: SipClient[] = []
let states: string[] = []

function getHeader(message: string, name: string): string {
  return new RegExp(`^${name}: (.*)\r$`, 'im').exec(message)?.[1] ?? ''
}

/** Connects a new client, which replaces the previous one. */
async function connect(): Promise<{ client: SipClient; socket: FakeSocket }> {
  const previous = clients.at(-1)
  const ignore = () => {}
  const client = new SipClient(
    {
      connectionInfo: {
        domain: 'pbx.example',
        display_name: 'Anna',
        username: 'anna',
        password: 'secret',
        registration_servers: [{ sip_host: 'pbx.example', sip_port: 5060 }],
      },
      userAgentString: 'Test',
      microphone: { open: async () => {}, copy: () => Object.create(null) },
      logger,
    },
    {
      // The previous client is disposed of only when the new one is connected. The tests of a lost
      // connection expect its outstanding BYE or CANCEL on the new socket.
      onTransportConnected: () => void previous?.dispose(),
      onTransportDisconnected: ignore,
      onRegistrationChange: ignore,
      onRegistrationRejected: ignore,
      onInvite: ignore,
      onCallStateChange: (_call, state) => states.push(state),
      onCallProgress: ignore,
      onPresenceChange: ignore,
    },
  )
  clients.push(client)
  await vi.waitFor(() => expect(client.isConnected()).toBe(true))
  const socket = sockets.at(-1)
  if (!socket) throw new Error('The client has opened no connection.')
  return { client, socket }
}

async function startCall(): Promise<{ client: SipClient; socket: FakeSocket; invite: string }> {
  const { client, socket } = await connect()
  await client.startCall({ callUuid: CALL_UUID, target: '200', name: null, callerId: undefined })
  const [invite = ''] = socket.find('INVITE')
  socket.respond(invite, '180 Ringing')
  return { client, socket, invite }
}

/** Starts a call that the remote party has answered. */
async function connectCall() {
  const { client, socket, invite } = await startCall()
  socket.respond(invite, '200 OK', 'v=0\r\n')
  // The call isn't established immediately, because the mocked `setDescription` resolves in a
  // later task.
  await vi.waitFor(() => expect(client.isTalking).toBe(true))
  const call = client.getCall(CALL_UUID)
  if (!call) throw new Error('There is no call.')
  return { client, socket, invite, call }
}

beforeEach(() => vi.stubGlobal('WebSocket', FakeSocket))
afterEach(async () => {
  for (const socket of sockets) socket.close()
  await Promise.all(clients.map(client => client.dispose()))
  clients = []
  states = []
  vi.unstubAllGlobals()
})

it('ends a call for the remote party after a lost connection, also if the PBX asks for the password', async () => {
  const { socket, call } = await connectCall()
  // Since the socket is closed before the call ends, the BYE can't reach the PBX until there is
  // another connection.
  socket.close()
  call.end()

  const next = await connect()
  const [bye = ''] = next.socket.find('BYE')
  next.socket.respond(bye, '407 Proxy Authentication Required')
  // The second BYE is the repetition that carries the credentials.
  expect(next.socket.find('BYE')[1]).toContain('Proxy-Authorization: Digest')
})

it('ends an outgoing call when the connection is lost, and stops its ringing over the next one', async () => {
  const { socket, invite } = await startCall()
  socket.close()
  expect(states.at(-1)).toBe('Terminating')

  const next = await connect()
  const [cancel = '', ...others] = next.socket.find('CANCEL')
  expect(others).toEqual([])
  // The PBX finds the call by these headers.
  for (const name of ['Via', 'Call-ID', 'From', 'To'])
    expect(getHeader(cancel, name)).toBe(getHeader(invite, name))
  // A CANCEL has the sequence number of its INVITE, but its own method.
  expect(getHeader(cancel, 'CSeq')).toBe(getHeader(invite, 'CSeq').replace('INVITE', 'CANCEL'))
  next.socket.respond(cancel, '200 OK')
  // The PBX has confirmed the CANCEL, so a third connection must not repeat it.
  expect((await connect()).socket.find('CANCEL')).toEqual([])
})

it('ends a call whose remote party hangs up at the moment of answering', async () => {
  const { client, socket, invite } = await startCall()
  socket.respond(invite, '200 OK', 'v=0\r\n')
  // Arrives while the audio description of the answer is still being applied, so the call isn't
  // established yet.
  socket.request(invite, 'BYE')
  await vi.waitFor(() => expect(states).toContain('Established'))
  expect(states.at(-1)).toBe('Terminated')
  expect(client.getCall(CALL_UUID)).toBeUndefined()
  // The BYE needs a response too, or the PBX would keep repeating it.
  expect(socket.sent.at(-1)).toContain('SIP/2.0 200 OK')
})

it.each([
  ['at once', []],
  ['after another response', ['100 Trying']],
])('cancels a call that the user ends before the PBX asks for the password %s', async (_when, responses) => {
  const { client, socket } = await connect()
  await client.startCall({ callUuid: CALL_UUID, target: '200', name: null, callerId: undefined })
  const [invite = ''] = socket.find('INVITE')
  for (const response of responses) socket.respond(invite, response)
  client.getCall(CALL_UUID)?.end()
  // The client reacts by sending the INVITE again with credentials. That is a new transaction with
  // its own `Via`, so the CANCEL has to refer to this one; the first is already finished.
  socket.respond(invite, '407 Proxy Authentication Required')
  const [, repeated = ''] = socket.find('INVITE')
  // Lets pending promise callbacks run before the next response arrives.
  await Promise.resolve()
  socket.respond(repeated, '180 Ringing')
  expect(getHeader(socket.find('CANCEL').at(-1) ?? '', 'Via')).toBe(getHeader(repeated, 'Via'))
  // This is the final response to a canceled INVITE, after which the call is over.
  socket.respond(repeated, '487 Request Terminated')
  expect(states.at(-1)).toBe('Terminated')
})

it('can transfer a call again as soon as the connection is back, if it was lost during the first attempt', async () => {
  const { client, socket, call } = await connectCall()
  const transfer = client.transferCall(call, '300', vi.fn())
  expect(socket.find('REFER')).toHaveLength(1)
  socket.close()
  client.reconnect()
  // The PBX has not answered the REFER, so this status arises on the client's side.
  await expect(transfer).rejects.toThrow('503')
})

it('reports a transfer that fails long after the PBX has accepted it, because the number is not reached', async () => {
  const { client, socket, invite, call } = await connectCall()
  vi.useFakeTimers()
  const onLateFailure = vi.fn()
  const transfer = client.transferCall(call, '300', onLateFailure)
  socket.respond(socket.find('REFER')[0] ?? '', '202 Accepted')
  // The 202 only says that the PBX will try. Without bad news for a while, the promise resolves,
  // and a later failure can only be reported through the callback.
  await vi.advanceTimersByTimeAsync(5_000)
  await transfer
  expect(onLateFailure).not.toHaveBeenCalled()
  socket.request(invite, 'NOTIFY', 'SIP/2.0 480 Temporarily Unavailable')
  await vi.advanceTimersByTimeAsync(0)
  vi.useRealTimers()
  expect(onLateFailure).toHaveBeenCalledOnce()
})

it('does not take the new connection for lost if the user has tried to transfer a call during the outage', async () => {
  const { client, socket, call } = await connectCall()
  // In SIP, a lone line break is the reply to a keep-alive message.
  socket.receive('\r\n')
  socket.close()
  vi.useFakeTimers()
  // The expectation is attached before the clock moves, so that the rejection doesn't occur
  // without a handler.
  const transfer = expect(client.transferCall(call, '300', vi.fn())).rejects.toThrow('503')
  client.reconnect()
  // Longer than the 10 s within which a lost connection is noticed, so a check left over from the
  // outage would have taken effect by now.
  await vi.advanceTimersByTimeAsync(12_000)
  vi.useRealTimers()
  await transfer
  expect(client.isConnected()).toBe(true)
})

it('notices within 10 s that the connection is lost if the user puts a call on hold', async () => {
  const { client, socket, call } = await connectCall()
  socket.receive('\r\n')
  vi.useFakeTimers()
  // The PBX stays silent from here on, so neither the hold request nor the check of the connection
  // gets a reply.
  const hold = expect(call.hold(true)).rejects.toThrow()
  await vi.advanceTimersByTimeAsync(10_000)
  vi.useRealTimers()
  await hold
  // The call outlasts the connection to the PBX, because its audio doesn't use this socket.
  expect([client.isConnected(), client.isTalking]).toEqual([false, true])
})

it('registers again after the computer was asleep, because its registration may have expired', async () => {
  const { client, socket } = await connect()
  vi.useFakeTimers()
  const [request = ''] = socket.find('REGISTER')
  socket.respond(request, '200 OK')
  // While a computer sleeps, its clock continues but timers don't.
  vi.setSystemTime(Date.now() + 10 * 60_000)
  client.checkConnection()
  vi.useRealTimers()
  // One request comes from connecting, the other from the check after the jump of the clock.
  expect(socket.find('REGISTER')).toHaveLength(2)
})
