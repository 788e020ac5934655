// Passes links that the operating system opens with the app to the main window.
import { isAppOrPhoneLink } from './addresses'
import { logToMainPage } from './log'

export function findDeepLink(commandLine: string[]): string | null {
  return commandLine.find(isAppOrPhoneLink) ?? null
}

/** Stores the newest link until the page requests it. After that, the page receives each link as a message. */
export class DeepLinks {
  readonly #sendToPage: (link: string) => void
  #pendingLink: string | null
  #isPageListening = false

  constructor(launchLink: string | null, sendToPage: (link: string) => void) {
    this.#pendingLink = launchLink
    this.#sendToPage = sendToPage
  }

  deliver(link: string, delayMs: number): void {
    logToMainPage(`Sending deep-link: ${link}`)
    if (!this.#isPageListening) {
      this.#pendingLink = link
      return
    }
    setTimeout(() => {
      // The page may have reloaded during the delay.
      if (this.#isPageListening) this.#sendToPage(link)
      else this.#pendingLink = link
    }, delayMs)
  }

  /**
   * Returns the stored link once. The page calls this when it has added its listener, so later links are sent to it.
   */
  consumeLink(): string | null {
    const link = this.#pendingLink
    this.#pendingLink = null
    this.#isPageListening = true
    return link
  }

  handlePageUnload(): void {
    this.#isPageListening = false
  }
}
