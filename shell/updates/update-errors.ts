// Decides how to handle a failed update. A damaged download is repeated once. Other errors are shown to the user, and
// the third consecutive one offers a manual installation.
import { findStagingFolder, isCorruptStagingError } from './staging-errors'

interface Reactions {
  /** Removes the damaged download. */
  clear: (folder: string | undefined) => Promise<void>
  checkAgain: () => void
  tell: (error: Error, text: string) => void
  tellBlocked: (error: Error, text: string) => void
  report: (error: Error, text: string, count: number) => void
  note: (message: string, data: Record<string, unknown>) => void
}

const MOST_ERRORS = 3

export class UpdateErrors {
  readonly #reactions: Reactions
  #inARow = 0
  #hasRetried = false
  readonly #handled = new Set<unknown>()

  constructor(reactions: Reactions) {
    this.#reactions = reactions
  }

  beginCheck(): void {
    this.#handled.clear()
  }

  /** Resets the number of consecutive errors after a successful response. */
  endStreak(): void {
    this.#inARow = 0
  }

  /** Allows another repetition of a damaged download. */
  allowRetry(): void {
    this.#hasRetried = false
  }

  hasTaken(reason: unknown): boolean {
    return this.#handled.has(reason)
  }

  /** The library reports an error both as an event and as a rejection. It counts only once. */
  take(reason: unknown, text = ''): void {
    if (this.#handled.has(reason)) return
    this.#handled.add(reason)
    const error = toError(reason)
    const { clear, checkAgain, tell, tellBlocked, report, note } = this.#reactions
    const words = `${error.message} ${text}`
    const isCorrupt = isCorruptStagingError(words)
    this.#inARow += 1
    if (isCorrupt && !this.#hasRetried) {
      this.#hasRetried = true
      note('apply-corruption-retry', { message: text || error.message })
      clear(findStagingFolder(words)).finally(checkAgain)
      tell(error, text)
      return
    }
    note('error', { message: text || error.message, consecutiveUpdateErrors: this.#inARow })
    if (this.#inARow === MOST_ERRORS) report(error, text, this.#inARow)
    if (isCorrupt || this.#inARow >= MOST_ERRORS) tellBlocked(error, text)
    else tell(error, text)
  }
}

export function toError(reason: unknown): Error {
  return reason instanceof Error ? reason : new Error(String(reason))
}
