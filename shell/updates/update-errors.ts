// Decides how to handle a failed update. A damaged download is repeated once. Other errors are shown to the user, and
// the third consecutive one offers a manual installation.
import { findStagingFolderInError, isCorruptStagingError } from './staging-errors'

interface UpdateErrorCallbacks {
  /** Removes the damaged download. */
  clear: (folder: string | undefined) => Promise<void>
  checkAgain: () => void
  showError: (error: Error, text: string) => void
  offerManualInstallation: (error: Error, text: string) => void
  report: (error: Error, text: string, count: number) => void
  addBreadcrumb: (message: string, data: Record<string, unknown>) => void
}

const MAX_CONSECUTIVE_ERRORS = 3

export class UpdateErrorHandler {
  readonly #handlers: UpdateErrorCallbacks
  #consecutiveErrors = 0
  #hasRetried = false
  readonly #handled = new Set<unknown>()

  constructor(handlers: UpdateErrorCallbacks) {
    this.#handlers = handlers
  }

  startCheck(): void {
    this.#handled.clear()
  }

  /** Resets the number of consecutive errors after a successful response. */
  resetCount(): void {
    this.#consecutiveErrors = 0
  }

  /** Allows the next damaged download to be repeated once. */
  allowRetry(): void {
    this.#hasRetried = false
  }

  hasHandled(reason: unknown): boolean {
    return this.#handled.has(reason)
  }

  /** Handles an error once, although the library reports it both as an event and as a rejection. */
  handleError(reason: unknown, text = ''): void {
    if (this.#handled.has(reason)) return
    this.#handled.add(reason)
    const error = toError(reason)
    const { clear, checkAgain, showError, offerManualInstallation, report, addBreadcrumb } = this.#handlers
    const combinedText = `${error.message} ${text}`
    const isCorrupt = isCorruptStagingError(combinedText)
    this.#consecutiveErrors += 1
    if (isCorrupt && !this.#hasRetried) {
      this.#hasRetried = true
      addBreadcrumb('apply-corruption-retry', { message: text || error.message })
      clear(findStagingFolderInError(combinedText)).finally(checkAgain)
      showError(error, text)
      return
    }
    addBreadcrumb('error', {
      message: text || error.message,
      consecutiveUpdateErrors: this.#consecutiveErrors,
    })
    if (this.#consecutiveErrors === MAX_CONSECUTIVE_ERRORS) report(error, text, this.#consecutiveErrors)
    if (isCorrupt || this.#consecutiveErrors >= MAX_CONSECUTIVE_ERRORS) offerManualInstallation(error, text)
    else showError(error, text)
  }
}

export function toError(reason: unknown): Error {
  return reason instanceof Error ? reason : new Error(String(reason))
}
