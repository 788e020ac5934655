import { isEditableTarget, isInOpenPopup } from '@/core/keyboard/key-target'
import { ignorePressesBriefly } from './late-presses'

/** After this time without a key press, the next key is meant for the incoming call. */
const KEYBOARD_ARM_DELAY_MS = 500

/**
 * Shares the keyboard between the page and an incoming call that appears while the user may be typing. Typed keys
 * still reach the page, and an Enter that was meant for the page neither answers nor declines the call. After a pause
 * in typing, the focus moves to the buttons of the call, unless the user was writing in a text field of this window. From
 * there, the Tab key moves it.
 */
export class IncomingCallFocusController {
  readonly #listening = new AbortController()
  /** The element that gets the focus back when the call is gone. */
  #opener: Element | null = null
  #isTypingPaused = false
  /** Whether the user moved to the buttons deliberately, with Tab or the pointer. */
  #isDeliberate = false
  #pauseTimer: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly container: HTMLElement,
    private readonly getInitialFocus: () => HTMLElement | null,
  ) {
    // These listeners must run first, since an open dialog would take the focus back.
    const options = { capture: true, signal: this.#listening.signal }
    window.addEventListener('keydown', event => this.#handleKeyDown(event), options)
    const blockFocusTrap = (event: Event) => this.#isInside(event.target) && event.stopImmediatePropagation()
    window.addEventListener('focusin', blockFocusTrap, options)
    container.addEventListener('pointerdown', () => this.#markDeliberate(), options)
    this.#waitForPause()
    // The window now comes to the front. What the user types in another program must not reach the page.
    if (document.hasFocus() || document.activeElement === document.body) return
    this.#opener = document.activeElement
    container.focus({ preventScroll: true })
  }

  /** Removes the listeners and returns the focus. */
  close(): void {
    this.#listening.abort()
    clearTimeout(this.#pauseTimer)
    const { activeElement } = document
    const hasLostFocus = this.#isInside(activeElement) || activeElement === document.body
    if (!hasLostFocus || !this.#opener) return
    // The page may have removed the element in the meantime, or no element had the focus.
    const isFocusable = this.#opener.isConnected && this.#opener !== document.body
    const target = isFocusable ? this.#opener : document.querySelector('main h1')
    if (!(target instanceof HTMLElement)) return
    target.focus({ preventScroll: true })
    ignorePressesBriefly(target)
  }

  #handleKeyDown(event: KeyboardEvent): void {
    const isInside = this.#isInside(event.target)
    if (event.key === 'Tab') {
      if (isInOpenPopup(event) || !(isInside || this.#isTypingPaused)) return
      cancelEvent(event)
      this.#markDeliberate()
      this.#focusNext(event.shiftKey)
      return
    }
    if (isInside && (event.key === 'Enter' || event.key === ' ')) {
      if (this.#isDeliberate || (this.#isTypingPaused && !event.repeat)) return
      cancelEvent(event)
    }
    this.#waitForPause()
  }

  #waitForPause(): void {
    this.#isTypingPaused = false
    clearTimeout(this.#pauseTimer)
    this.#pauseTimer = setTimeout(() => this.#handlePause(), KEYBOARD_ARM_DELAY_MS)
  }

  #handlePause(): void {
    this.#isTypingPaused = true
    const { activeElement } = document
    if (activeElement !== this.container) {
      if (this.#isInside(activeElement) || isEditableTarget({ target: activeElement })) return
      this.#opener = activeElement
    }
    this.getInitialFocus()?.focus()
  }

  #markDeliberate(): void {
    this.#isDeliberate = true
    if (!this.#isInside(document.activeElement)) this.#opener = document.activeElement
  }

  #focusNext(isBackwards: boolean): void {
    const buttons = [...this.container.querySelectorAll<HTMLElement>('button:enabled')]
    const current = buttons.findIndex(button => button.matches(':focus'))
    const next = isBackwards ? Math.max(current, 0) - 1 : current + 1
    buttons.at(next % buttons.length)?.focus()
  }

  #isInside(target: EventTarget | null): boolean {
    return target instanceof Node && this.container.contains(target)
  }
}

function cancelEvent(event: Event): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}
