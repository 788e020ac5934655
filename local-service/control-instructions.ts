// The instructions on the control page. Most of them call one method of `people` or `faults`.
import { FeatureFlag } from '@/core/analytics/feature-flags'
import { FAULTY_LIST_FORMATS, type FaultInjector } from './faults'
import type { FileStorage } from './file-storage'
import { isSipRequestKind, SIP_REQUEST_KINDS } from './pbx/phone-faults'
import type { SipPbx } from './pbx/sip-pbx'
import type { DeskPhoneCall } from './realtime/desk-phone-call'
import type { Realtime } from './realtime/realtime'
import type { ControlFieldDefaults, ControlInstructions, RecordTypes } from './record-types'
import type { RouteName } from './route-table'
import { type Analytics, isFeatureFlag } from './sinks/analytics'
import { isSignInNotice, SIGN_IN_NOTICES, type UserAccounts } from './user-accounts'

interface InstructionContext {
  people: UserAccounts
  faults: FaultInjector
  kinds: RecordTypes
  files: FileStorage
  pbx: SipPbx | undefined
  realtime: Realtime
  analytics: Analytics
}

/** After this time, the caller hangs up. */
const RINGING_TIMEOUT_MS = 30_000

export function createInstructions(surroundings: InstructionContext) {
  const { people, faults, kinds, files, pbx, realtime, analytics } = surroundings
  /** The last desk phone call of each user. */
  const deskPhoneCalls = new Map<string, DeskPhoneCall>()
  const instructions: ControlInstructions = {
    'The next {times} responses of {route} are {status}': ({ status, range }) => faults.answer(status, range),
    'The next {times} responses of {route} are {status}, after {seconds} seconds': ({
      status,
      seconds,
      range,
    }) => faults.answer(status, { ...range, afterMs: seconds * 1000 }),
    'The next {times} responses of {route} are 429: wait {seconds} seconds': ({ seconds, range }) =>
      faults.throttle(seconds, range),
    'The next {times} responses of {route} report an invalid sign-in': ({ range }) =>
      faults.refuseAuthentication(range),
    'The next {times} responses of {route} are delayed by {seconds} seconds': ({ seconds, range }) =>
      faults.delay(seconds * 1000, range),
    'The lists in the next {times} responses of {route} have the form {form}': ({ read, range }) => {
      const form = FAULTY_LIST_FORMATS.find(name => name === read('form'))
      if (form) faults.reshape(form, range)
    },
    'The next {times} requests to {route} get no response': ({ range }) => faults.silence(range),
    'The next {times} responses of {route} are interrupted': ({ range }) => faults.breakOff(range),
    'The next {times} requests to {route} are processed, and their responses are lost': ({ range }) =>
      faults.loseResponse(range),
    'The clock of the service is {seconds} seconds ahead': ({ seconds }) => {
      faults.clockSkewMs = seconds * 1000
    },
    'Everything works again': () => {
      faults.clear()
      pbx?.faults.clear()
    },
    'The access token of {person} expires now': ({ person }) => people.expireAccessToken(person),
    'The refresh token of {person} expires now': ({ person }) => people.expireRefreshToken(person),
    'New access tokens expire after {seconds} seconds': ({ seconds }) => {
      people.accessTokenSeconds = seconds
    },
    'New addresses of files expire after {seconds} seconds': ({ seconds }) => {
      files.addressSeconds = seconds
    },
    'All addresses of files expire now': () => files.expireAddresses(),
    'The sign-in of {person} is rejected with {notice}': ({ person, notice }) => {
      if (isSignInNotice(notice)) people.noticeAtSignIn(person, notice)
    },
    '{person} can sign in again': ({ person }) => people.endNotice(person),
    'The desk phone of {person} rings': ({ person }) => {
      const call = realtime.ring(person)
      deskPhoneCalls.set(person, call)
      setTimeout(() => call.isRinging && call.hangUp(), RINGING_TIMEOUT_MS).unref()
    },
    '{person} answers the desk phone': ({ person }) => deskPhoneCalls.get(person)?.answer(),
    '{person} hangs up the desk phone': ({ person }) => deskPhoneCalls.get(person)?.hangUp(),
    'All realtime connections are interrupted': () => realtime.drop(),
    'The realtime service rejects connections for {seconds} seconds': ({ seconds }) => {
      const openAgain = realtime.refuse(Number.POSITIVE_INFINITY)
      setTimeout(openAgain, seconds * 1000).unref()
      realtime.drop()
    },
    'The feature {flag} is on': ({ flag }) => isFeatureFlag(flag) && analytics.turnOn(flag),
    'The feature {flag} is off': ({ flag }) => isFeatureFlag(flag) && analytics.turnOff(flag),
    'Analytics record the sessions of pages that load from now on': () => analytics.recordSessions(),
    ...(pbx && createPhoneInstructions(pbx)),
    ...kinds.sentences,
  }

  const isRoute = (name: string): name is RouteName => Object.hasOwn(kinds.routes, name)

  return {
    sentences: Object.keys(instructions),
    routes: Object.keys(kinds.routes),

    blanks: {
      ...kinds.blanks,
      times: 1,
      seconds: 30,
      route: ['any route', ...Object.keys(kinds.routes)],
      person: people.everybody.map(person => person.username),
      form: [...FAULTY_LIST_FORMATS],
      status: ['503', '500', '502', '504', '401', '403', '404'],
      notice: Object.keys(SIGN_IN_NOTICES),
      request: [...SIP_REQUEST_KINDS],
      flag: Object.values(FeatureFlag),
      answer: ['403', '404', '486', '488', '491', '603'],
    } satisfies ControlFieldDefaults,

    /** Runs an instruction. Returns false if it doesn't exist. Without `times`, faults last until they are cleared. */
    say(sentence: string, blanks: URLSearchParams): boolean {
      const verb = Object.hasOwn(instructions, sentence) ? instructions[sentence] : undefined
      const route = blanks.get('route') ?? ''
      verb?.({
        read: blank => blanks.get(blank) ?? '',
        person: blanks.get('person') ?? '',
        notice: blanks.get('notice') ?? '',
        status: Number(blanks.get('status')),
        seconds: Number(blanks.get('seconds')),
        flag: blanks.get('flag') ?? '',
        request: blanks.get('request') ?? '',
        answer: Number(blanks.get('answer')),
        range: {
          times: Number(blanks.get('times')) || Number.POSITIVE_INFINITY,
          ...(isRoute(route) && { route }),
        },
      })
      return verb !== undefined
    },
  }
}

function createPhoneInstructions(pbx: SipPbx): ControlInstructions {
  const jane = pbx.outside('+12025550199', 'Jane Roe')
  jane.speak(440)
  let repairLines = () => {}
  return {
    'Jane Roe calls {person}': ({ person }) => void jane.call(person),
    'Jane Roe hangs up': () => jane.hangUp(),
    'The PBX responds to the next {times} {request} with {answer}': ({ request, answer, range }) => {
      if (isSipRequestKind(request)) pbx.faults.answer(request, answer, { times: range.times ?? 1 })
    },
    'The connections to the PBX stall': () => {
      repairLines = pbx.pauseLines()
    },
    'The connections to the PBX are closed': () => {
      repairLines = pbx.breakLines()
    },
    'The connections to the PBX work again': () => repairLines(),
    'The PBX ignores pings': () => {
      pbx.ignoresPings = true
    },
    'The PBX only accepts passwords that are hashed with SHA-256': () => {
      pbx.registrar.digestAlgorithm = 'SHA-256'
    },
    'The PBX stops': () => void pbx.stop(),
    'The PBX starts again': () => void pbx.start(),
  }
}
