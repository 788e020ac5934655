// Creates or sends something only once, although the response to a request may get lost.
import { retry } from './retry'
import { isFailedApiResponse } from './unwrap-response'

type RecordId = number | string

interface CreateOnceOptions<Created, Listed extends { id: RecordId }> {
  /**
   * Identifies the new record. Begins with its kind. Calls with an equal key, compared as JSON, are attempts to create
   * the same record.
   */
  key: readonly [kind: string, ...values: unknown[]]
  /** Sends the request. Rejects with the failed response. */
  create: () => Promise<Created>
  /**
   * Returns the stored records that equal the new one, the latest first. Called before the request, when cached records
   * will do, and with `isFresh` after a lost response.
   */
  findEqual: (options: FindEqualOptions) => Promise<readonly Listed[]>
  /** Whether an attempt before the last page load may have created the record. */
  mayExist?: boolean
  /** Whether the service may still be processing an attempt from before the last page load. */
  mayBePending?: boolean
}

interface FindEqualOptions {
  isFresh: boolean
  /**
   * The time, in milliseconds since 1970, after which the lost request can't have created a record. Users send equal
   * texts and faxes on purpose, so `findEqual` must leave out later ones.
   */
  createdBefore: number
}

/** Thrown if the service may have processed a request, and its records can't be read to find out. */
export class UnknownOutcomeError extends Error {}

/** An attempt whose response was lost. */
interface UnconfirmedAttempt {
  /** The ids of the equal records that existed before it. */
  previousIds: ReadonlySet<RecordId>
  failedAt: number
}

/** How long the service may take to create a record after the request has failed. */
const MAX_PROCESSING_MS = 5 * 60_000

/** How long after a failure an equal record counts as another attempt. Later, the user means a second record. */
const MAX_RETRY_DELAY_MS = 60 * 60_000

/** How often, and in which interval, the record of a slow service is searched before the attempt counts as failed. */
const LATE_CHECKS = 6
const LATE_CHECK_INTERVAL_MS = 5_000

const unconfirmedAttempts = new Map<string, UnconfirmedAttempt>()

/** Attempt keys by the kind and id of the created record. A record never counts as the result of another attempt. */
const creators = new Map<string, string>()

/** Returns whether the service rejected a request. After any other failure, it may have processed the request. */
export function is4xxError(failure: unknown): boolean {
  return isFailedApiResponse(failure) && failure.problem === 'CLIENT_ERROR'
}

/** Returns whether a request was canceled. All of them are once the session has expired. */
function isCanceled(failure: unknown): boolean {
  return isFailedApiResponse(failure) && failure.problem === 'CANCEL_ERROR'
}

/** Returns whether the service, or a gateway before it, was too slow. The service may then still process the request. */
function isTimeout(failure: unknown): boolean {
  return isFailedApiResponse(failure) && (failure.problem === 'TIMEOUT_ERROR' || failure.status === 504)
}

/**
 * Returns the response to `create`, or the record that an attempt without a response has created. If neither exists, it
 * rejects with the failed response, or with an `UnknownOutcomeError`. The next attempt then looks for the record before
 * it sends the request again.
 */
export async function createRecordOnce<Created, Listed extends { id: RecordId }>({
  key,
  create,
  findEqual,
  mayExist = false,
  mayBePending = false,
}: CreateOnceOptions<Created, Listed>): Promise<Created | Listed> {
  const [kind] = key
  const attemptKey = JSON.stringify(key)
  const complete = <Result extends Created | Listed>(result: Result): Result => {
    unconfirmedAttempts.delete(attemptKey)
    const id = readId(result)
    if (id !== undefined) creators.set(`${kind} ${id}`, attemptKey)
    return result
  }
  const findCreated = async (
    attempt: UnconfirmedAttempt,
    lateChecks = 0,
  ): Promise<Created | Listed | undefined> => {
    const { previousIds, failedAt } = attempt
    const latestCreation = failedAt + MAX_PROCESSING_MS
    const options = {
      isFresh: true,
      // Before that time no record is too late, even if the clock of this computer is wrong.
      createdBefore: Date.now() > latestCreation ? latestCreation : Number.POSITIVE_INFINITY,
    }
    const equalRecords = await retry(() => findEqual(options), isCanceled).catch(cause => {
      throw new UnknownOutcomeError('The records can’t be read', { cause })
    })
    // The earliest new record belongs to this attempt. Later records may result from later attempts.
    const created = equalRecords.findLast(({ id }) => {
      const creator = creators.get(`${kind} ${id}`)
      return !previousIds.has(id) && (creator === undefined || creator === attemptKey)
    })
    if (created || lateChecks === 0) return created
    await new Promise(resolve => setTimeout(resolve, LATE_CHECK_INTERVAL_MS))
    return findCreated(attempt, lateChecks - 1)
  }

  const unconfirmedAttempt =
    unconfirmedAttempts.get(attemptKey) ??
    (mayExist ? { previousIds: new Set<RecordId>(), failedAt: Number.POSITIVE_INFINITY } : undefined)
  const isRetry = mayExist || Date.now() <= (unconfirmedAttempt?.failedAt ?? 0) + MAX_RETRY_DELAY_MS
  const lastAttempt = isRetry ? unconfirmedAttempt : undefined
  const createdEarlier = lastAttempt && (await findCreated(lastAttempt, mayBePending ? LATE_CHECKS : 0))
  if (createdEarlier) return complete(createdEarlier)
  const previousIds = lastAttempt?.previousIds ?? (await fetchPreviousIds(findEqual))
  try {
    return complete(await create())
  } catch (failure) {
    if (is4xxError(failure)) {
      unconfirmedAttempts.delete(attemptKey)
      throw failure
    }
    if (!previousIds) throw new UnknownOutcomeError('The earlier records are unknown', { cause: failure })
    const attempt = { previousIds, failedAt: Date.now() }
    unconfirmedAttempts.set(attemptKey, attempt)
    // Users who try again at once would otherwise create a second record while the service still processes the first.
    const created = await findCreated(attempt, isTimeout(failure) ? LATE_CHECKS : 0)
    if (created) return complete(created)
    throw failure
  }
}

/** Returns undefined for responses that don't contain the new record. */
function readId(result: unknown): unknown {
  return typeof result === 'object' && result !== null && 'id' in result ? result.id : undefined
}

/**
 * Returns the ids of the equal records that exist before the new one is created, or undefined if the service can't list
 * them. Throws without a connection, because the app could then not find out whether the record was created.
 */
async function fetchPreviousIds(
  findEqual: CreateOnceOptions<unknown, { id: RecordId }>['findEqual'],
): Promise<ReadonlySet<RecordId> | undefined> {
  try {
    return new Set(
      (await findEqual({ isFresh: false, createdBefore: Number.POSITIVE_INFINITY })).map(({ id }) => id),
    )
  } catch (failure) {
    if (isFailedApiResponse(failure) && failure.status > 0) return undefined
    throw failure
  }
}
