// Links that the operating system gives to the app, on their way to the main window.
import { isDeepLink } from './addresses'
import { log } from './log'

export function findDeepLink(commandLine: string[]): string | null {
  return commandLine.find(isDeepLink) ?? null
}

/** Keeps the newest link until the page asks for it; from then on the page is told of each. */
export class DeepLinks {
  readonly #tellPage: (link: string) => void
  #waiting: string | null
  #isPageListening = false

  constructor(launchLink: string | null, tellPage: (link: string) => void) {
    this.#waiting = launchLink
    this.#tellPage = tellPage
  }

  deliver(link: string, delayMs: number): void {
    log(`Sending deep-link: ${link}`)
    if (!this.#isPageListening) {
      this.#waiting = link
      return
    }
    setTimeout(() => {
      // The page may have been loaded anew meanwhile.
      if (this.#isPageListening) this.#tellPage(link)
      else this.#waiting = link
    }, delayMs)
  }

  /** The page's question for the link that it was opened with, which also says that it listens now. */
  take(): string | null {
    const link = this.#waiting
    this.#waiting = null
    this.#isPageListening = true
    return link
  }

  forgetPage(): void {
    this.#isPageListening = false
  }
}
