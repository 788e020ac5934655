// Reports that the gateway of the agents' statuses fails: once, and not for a network that is away for a moment.
import type { ApiFailure, ApiProblem } from '@/core/http/api-response'
import { isApiFailure } from '@/core/http/take-answer'
import { captureException } from '@/core/logging/crash-reports'
import { isSessionExpired } from '@/core/session/session-expiry'

const TRANSIENT_PROBLEMS: ApiProblem[] = ['CONNECTION_ERROR', 'NETWORK_ERROR', 'TIMEOUT_ERROR']
const NOT_FOUND = 404

interface Report {
  pbxId: number | undefined
  /** What was asked of the gateway. */
  source: string
  /** Tells how many failures in a row it took. */
  consecutiveFailures?: number
}

function isTransientGatewayFailure({ problem }: ApiFailure): boolean {
  return TRANSIENT_PROBLEMS.includes(problem)
}

/** Reports with the same source, status and problem are one. */
function reportCcuaGatewayError(
  { status, problem }: ApiFailure,
  { pbxId, source, consecutiveFailures }: Report,
): void {
  if (isSessionExpired()) return
  const unanswered = status === 0 ? [problem] : []
  captureException(new Error([`Call center gateway query failed (${source})`, ...unanswered].join(': ')), {
    tags: { feature_flag: 'ccua-rest-gateway', ...(pbxId !== undefined && { pbx_id: String(pbxId) }) },
    extra: { source, status, problem, consecutive_failures: consecutiveFailures },
    fingerprint: ['ccua-rest-gateway', source, String(status), ...unanswered],
  })
}

interface WatchOptions {
  /** So many in a row it takes while the network may be to blame; one unless given. */
  transientFailuresBeforeReport?: number
  /** The question is about one person, whom the gateway need not know. */
  mayBeUnknown?: boolean
}

/** For a question that is asked again and again: one report for a PBX until it is answered. */
export class GatewayFailureWatch {
  #failures = 0
  #isReported = false

  #pbxId: number | undefined

  constructor(
    private readonly source: string,
    private readonly options: WatchOptions = {},
  ) {}

  /** Asks, and hands on what comes of it. */
  async watch<Answer>(pbxId: number, ask: () => Promise<Answer>): Promise<Answer> {
    try {
      const answer = await ask()
      this.takeAnswer()
      return answer
    } catch (error) {
      if (isApiFailure(error)) this.takeFailure(error, pbxId)
      throw error
    }
  }

  takeFailure(failure: ApiFailure, pbxId: number | undefined): void {
    // The page cancels a request when its screen is closed, which says nothing about the gateway.
    if (failure.problem === 'CANCEL_ERROR') return
    if (pbxId !== this.#pbxId) this.takeAnswer()
    this.#pbxId = pbxId
    const { transientFailuresBeforeReport = 1, mayBeUnknown = false } = this.options
    if ((failure.status === NOT_FOUND && mayBeUnknown) || this.#isReported) return
    const isTransient = isTransientGatewayFailure(failure)
    if (isTransient && ++this.#failures < transientFailuresBeforeReport) return
    this.#isReported = true
    const count = isTransient && { consecutiveFailures: this.#failures }
    reportCcuaGatewayError(failure, { pbxId, source: this.source, ...count })
  }

  takeAnswer(): void {
    this.#failures = 0
    this.#isReported = false
  }
}
