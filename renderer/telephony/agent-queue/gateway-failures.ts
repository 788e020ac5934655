// Reports that the gateway of the agents' statuses fails: once, and not for a network that is away for a moment.
import type { ApiFailure, ApiProblem } from '@/core/http/api-response'
import { captureException } from '@/core/logging/crash-reports'
import { isSessionExpired } from '@/core/session/session-expiry'

const TRANSIENT_PROBLEMS: ApiProblem[] = [
  'CANCEL_ERROR',
  'CONNECTION_ERROR',
  'NETWORK_ERROR',
  'TIMEOUT_ERROR',
]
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

/** For a question that is asked again and again: one report until it is answered. */
export class GatewayFailureWatch {
  #failures = 0
  #isReported = false

  constructor(
    private readonly source: string,
    /** So many in a row it takes while the network may be to blame. */
    private readonly transientFailuresBeforeReport: number,
  ) {}

  /** Somebody whom the gateway does not know is no failure. */
  takeFailure(failure: ApiFailure, pbxId: number | undefined): void {
    if (failure.status === NOT_FOUND || this.#isReported) return
    const isTransient = isTransientGatewayFailure(failure)
    if (isTransient && ++this.#failures < this.transientFailuresBeforeReport) return
    this.#isReported = true
    const count = isTransient && { consecutiveFailures: this.#failures }
    reportCcuaGatewayError(failure, { pbxId, source: this.source, ...count })
  }

  takeAnswer(): void {
    this.#failures = 0
    this.#isReported = false
  }
}
