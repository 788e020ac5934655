// What a person can tell the service on the control page: a verb of `people` or `faults` a line.
import { FeatureFlag } from '@/core/analytics/feature-flags'
import type { FaultRange, Faults } from './faults'
import type { FileStorage } from './file-storage'
import { isRequestKind, REQUEST_KINDS } from './pbx/phone-faults'
import type { SipPbx } from './pbx/sip-pbx'
import { isSignInNotice, type People, SIGN_IN_NOTICES } from './people'
import type { Realtime } from './realtime/realtime'
import type { createRoutes, RouteName } from './routes'
import { type Analytics, isFeatureFlag } from './sinks/analytics'

/** What stood in the blanks of a sentence. */
interface Said {
  person: string
  notice: string
  status: number
  seconds: number
  range: FaultRange
  request: string
  answer: number
  flag: string
}

interface Surroundings {
  people: People
  faults: Faults
  routes: ReturnType<typeof createRoutes>
  files: FileStorage
  pbx: SipPbx | undefined
  realtime: Realtime
  analytics: Analytics
}

/** Then the caller gives up. */
const RINGING_MS = 30_000

export function createSentences(surroundings: Surroundings) {
  const { people, faults, routes, files, pbx, realtime, analytics } = surroundings
  const verbs: Record<string, (said: Said) => void> = {
    'The next {times} answers of {route} are {status}': ({ status, range }) => faults.answer(status, range),
    'The next {times} answers of {route} are 429: wait {seconds} seconds': ({ seconds, range }) =>
      faults.throttle(seconds, range),
    'The next {times} answers of {route} say that the sign-in no longer counts': ({ range }) =>
      faults.refuseAuthentication(range),
    'The next {times} answers of {route} come {seconds} seconds late': ({ seconds, range }) =>
      faults.delay(seconds * 1000, range),
    'The next {times} answers of {route} never come': ({ range }) => faults.silence(range),
    'The next {times} answers of {route} break off': ({ range }) => faults.breakOff(range),
    'The clock of the service is {seconds} seconds ahead': ({ seconds }) => {
      faults.clockSkewMs = seconds * 1000
    },
    'Everything works again': () => {
      faults.clear()
      pbx?.faults.clear()
    },
    'The access token of {person} expires now': ({ person }) => people.expireAccessToken(person),
    'The refresh token of {person} expires now': ({ person }) => people.expireRefreshToken(person),
    'New access tokens live {seconds} seconds': ({ seconds }) => {
      people.accessTokenSeconds = seconds
    },
    'New addresses of files live {seconds} seconds': ({ seconds }) => {
      files.addressSeconds = seconds
    },
    'Every address of a file expires now': () => files.expireAddresses(),
    'Whoever signs in as {person} is told {notice}': ({ person, notice }) => {
      if (isSignInNotice(notice)) people.noticeAtSignIn(person, notice)
    },
    '{person} can sign in as ever': ({ person }) => people.endNotice(person),
    'Somebody writes to the front desk': () => realtime.receiveText({ text: 'Do you have time today?' }),
    'Somebody calls the desk phone of {person}': ({ person }) => {
      const call = realtime.ring(person)
      setTimeout(call.hangUp, RINGING_MS).unref()
    },
    'The realtime connections break': () => realtime.drop(),
    'The feature {flag} is on': ({ flag }) => isFeatureFlag(flag) && analytics.turnOn(flag),
    'The feature {flag} is off': ({ flag }) => isFeatureFlag(flag) && analytics.turnOff(flag),
    ...(pbx && createPhoneVerbs(pbx)),
  }

  const isRoute = (name: string): name is RouteName => Object.hasOwn(routes, name)

  return {
    sentences: Object.keys(verbs),
    routes: Object.keys(routes),

    /** A blank offers a choice, or starts from a number. */
    blanks: {
      times: 1,
      seconds: 30,
      route: ['any route', ...Object.keys(routes)],
      person: people.everybody.map(person => person.username),
      status: ['503', '500', '502', '504', '401', '403', '404'],
      notice: Object.keys(SIGN_IN_NOTICES),
      request: [...REQUEST_KINDS],
      flag: Object.values(FeatureFlag),
      answer: ['403', '404', '486', '488', '491', '603'],
    } satisfies Record<string, number | string[]>,

    /** False for what is no sentence of this service. No `times` means until everything works again. */
    say(sentence: string, blanks: URLSearchParams): boolean {
      const verb = Object.hasOwn(verbs, sentence) ? verbs[sentence] : undefined
      const route = blanks.get('route') ?? ''
      verb?.({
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

function createPhoneVerbs(pbx: SipPbx): Record<string, (said: Said) => void> {
  const jane = pbx.outside('+12025550199', 'Jane Roe')
  jane.speak(440)
  return {
    'Jane Roe rings {person}': ({ person }) => void jane.call(person),
    'Jane Roe hangs up': () => jane.hangUp(),
    'The PBX answers the next {times} {request} with {answer}': ({ request, answer, range }) => {
      if (isRequestKind(request)) pbx.faults.answer(request, answer, { times: range.times ?? 1 })
    },
    'The PBX goes away': () => void pbx.stop(),
    'The PBX comes back': () => void pbx.start(),
  }
}
