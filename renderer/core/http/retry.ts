/** A connection that has lost a response may need a moment to recover. */
const RETRY_DELAYS_MS = [1_000, 3_000]

/**
 * Repeats a task that throws, after one second and after three more, unless `isFinal` returns true for the error. Throws
 * the last error.
 */
export async function retry<Result>(
  task: () => Promise<Result>,
  isFinal = (_failure: unknown) => false,
): Promise<Result> {
  for (const delay of RETRY_DELAYS_MS) {
    try {
      return await task()
    } catch (failure) {
      if (isFinal(failure)) throw failure
      await new Promise(resolve => setTimeout(resolve, delay))
    }
  }
  return task()
}
