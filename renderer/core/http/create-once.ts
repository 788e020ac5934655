// Creates or sends something only once, although the response to a request may get lost.
import { retry } from './retry'
import { isFailedApiResponse } from './unwrap-response'

type RecordId = number | string

interface CreateOnceOptions<Created, Listed extends { id: RecordId }> {
  /** Identifies the new record. Calls with an equal key, compared as JSON, are attempts to create the same record. */
  key: readonly unknown[]
  /** Sends the request. Rejects with the failed response. */
  create: () => Promise<Created>
  /**
   * Returns the stored records that equal the new one. Called before the request, when cached records will do, and with
   * `isFresh` after a lost response.
   */
  findEqual: (options: { isFresh: boolean }) => Promise<readonly Listed[]>
  /** Whether an attempt before the last page load may have created the record. */
  mayExist?: boolean
}

/** Thrown if the service may have processed a request, and its records can't be read to find out. */
export class UnknownOutcomeError extends Error {}

/** For each attempt with an unknown result: the ids of the equal records that existed before it. */
const unconfirmedAttempts = new Map<string, ReadonlySet<RecordId>>()

/** Returns whether the service rejected a request. After any other failure, it may have processed the request. */
export function is4xxError(failure: unknown): boolean {
  return isFailedApiResponse(failure) && failure.problem === 'CLIENT_ERROR'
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
}: CreateOnceOptions<Created, Listed>): Promise<Created | Listed> {
  const attemptKey = JSON.stringify(key)
  const findCreated = async (previousIds: ReadonlySet<RecordId>) => {
    const equalRecords = await retry(() => findEqual({ isFresh: true })).catch(cause => {
      throw new UnknownOutcomeError('The records can’t be read', { cause })
    })
    const created = equalRecords.find(({ id }) => !previousIds.has(id))
    if (created) unconfirmedAttempts.delete(attemptKey)
    return created
  }

  const idsBeforeLastAttempt =
    unconfirmedAttempts.get(attemptKey) ?? (mayExist ? new Set<RecordId>() : undefined)
  const createdEarlier = idsBeforeLastAttempt && (await findCreated(idsBeforeLastAttempt))
  if (createdEarlier) return createdEarlier
  const previousIds = idsBeforeLastAttempt ?? (await fetchPreviousIds(findEqual))
  try {
    const created = await create()
    unconfirmedAttempts.delete(attemptKey)
    return created
  } catch (failure) {
    if (is4xxError(failure)) {
      unconfirmedAttempts.delete(attemptKey)
      throw failure
    }
    if (!previousIds) throw new UnknownOutcomeError('The earlier records are unknown', { cause: failure })
    unconfirmedAttempts.set(attemptKey, previousIds)
    const created = await findCreated(previousIds)
    if (created) return created
    throw failure
  }
}

/**
 * Returns the ids of the equal records that exist before the new one is created, or undefined if the service can't list
 * them. Throws without a connection, because the app could then not find out whether the record was created.
 */
async function fetchPreviousIds(
  findEqual: CreateOnceOptions<unknown, { id: RecordId }>['findEqual'],
): Promise<ReadonlySet<RecordId> | undefined> {
  try {
    return new Set((await findEqual({ isFresh: false })).map(({ id }) => id))
  } catch (failure) {
    if (isFailedApiResponse(failure) && failure.status > 0) return undefined
    throw failure
  }
}
