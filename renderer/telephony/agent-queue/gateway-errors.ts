// Sends crash reports about errors of the gateway that stores the custom statuses of agents.
import type { ApiFailureReason, FailedApiResponse } from '@/core/http/api-response'
import { isFailedApiResponse } from '@/core/http/unwrap-response'
import { captureException } from '@/core/logging/crash-reports'
import { isSessionExpired } from '@/core/session/session-expiry'

const TRANSIENT_PROBLEMS: ApiFailureReason[] = ['CONNECTION_ERROR', 'NETWORK_ERROR', 'TIMEOUT_ERROR']
const NOT_FOUND = 404

interface Report {
  pbxId: number | undefined
  /** The kind of request that failed. */
  source: string
  /** The number of consecutive network errors, including the reported one. */
  consecutiveFailures?: number
}

function isTransientGatewayFailure({ problem }: FailedApiResponse): boolean {
  return TRANSIENT_PROBLEMS.includes(problem)
}

/** Sends a crash report. Reports are grouped by source and status, and those without a response also by problem. */
function reportCcuaGatewayError(
  { status, problem }: FailedApiResponse,
  { pbxId, source, consecutiveFailures }: Report,
): void {
  if (isSessionExpired()) return
  const problemOnly = status === 0 ? [problem] : []
  captureException(new Error([`Call center gateway query failed (${source})`, ...problemOnly].join(': ')), {
    tags: { feature_flag: 'ccua-rest-gateway', ...(pbxId !== undefined && { pbx_id: String(pbxId) }) },
    extra: { source, status, problem, consecutive_failures: consecutiveFailures },
    fingerprint: ['ccua-rest-gateway', source, String(status), ...problemOnly],
  })
}

interface WatchOptions {
  /** The number of consecutive network errors that cause a report. Default: 1. */
  transientFailuresBeforeReport?: number
  /** Whether the gateway may not know the requested agent. A 404 response is then not reported. */
  mayBeUnknown?: boolean
}

/**
 * Sends crash reports about the errors of a request that is repeated. Reports only the first one, until the request
 * succeeds or is sent for another PBX.
 */
export class GatewayErrorReporter {
  #failures = 0
  #isReported = false

  #pbxId: number | undefined

  constructor(
    private readonly source: string,
    private readonly options: WatchOptions = {},
  ) {}

  /** Runs the request and returns its result or throws its error. */
  async watch<Result>(pbxId: number, sendRequest: () => Promise<Result>): Promise<Result> {
    try {
      const result = await sendRequest()
      this.handleSuccess()
      return result
    } catch (error) {
      if (isFailedApiResponse(error)) this.handleError(error, pbxId)
      throw error
    }
  }

  handleError(failure: FailedApiResponse, pbxId: number | undefined): void {
    // A request is canceled when its component unmounts, which is no error of the gateway.
    if (failure.problem === 'CANCEL_ERROR') return
    if (pbxId !== this.#pbxId) this.handleSuccess()
    this.#pbxId = pbxId
    const { transientFailuresBeforeReport = 1, mayBeUnknown = false } = this.options
    if ((failure.status === NOT_FOUND && mayBeUnknown) || this.#isReported) return
    const isTransient = isTransientGatewayFailure(failure)
    if (isTransient && ++this.#failures < transientFailuresBeforeReport) return
    this.#isReported = true
    const count = isTransient && { consecutiveFailures: this.#failures }
    reportCcuaGatewayError(failure, { pbxId, source: this.source, ...count })
  }

  handleSuccess(): void {
    this.#failures = 0
    this.#isReported = false
  }
}
