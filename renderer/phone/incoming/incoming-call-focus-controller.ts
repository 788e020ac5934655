import { isEditableTarget, isInOpenPopup } from '@/core/keyboard/key-target'
import { findOpenDialog } from '@/ui/dialog/dialog-focus'
import { ignoreKeysUntilPause, ignorePressesBriefly } from './late-presses'

/** After this time without a key press, the next key is meant for the incoming call. */
const KEYBOARD_ARM_DELAY_MS = 500
/** The user needs longer to notice that the app has come to the front while they were typing in another program. */
const KEYBOARD_ARM_DELAY_IN_BACKGROUND_MS = 2_000

/**
 * Shares the keyboard between the page and incoming calls that appear while the user may be typing. Typed keys still
 * reach the page, and an Enter that was meant for the page neither answers nor declines a call. After a pause in typing,
 * the focus moves to the buttons of the call, unless the user was writing in a text field of this window. From there, the
 * Tab key moves it.
 */
export class IncomingCallFocusController {
  readonly #listening = new AbortController()
  /** The element that gets the focus back when no call rings any more. */
  #opener: Element | null = null
  /** Whether Enter and Space press the buttons. */
  #isReady = false
  /** Whether the user may still be typing for another program. */
  #isWritingElsewhere = false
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
    // Users click on the covered text field to go on writing. Otherwise, what they type would get lost, and a space could
    // answer the call.
    const keepTextFocus = (event: Event) => {
      const isWriting = isEditableTarget({ target: document.activeElement })
      if (isWriting && !this.#isInside(event.target)) event.preventDefault()
    }
    window.addEventListener('mousedown', keepTextFocus, options)
    container.addEventListener('pointerdown', () => this.#handlePointerDown(), options)
  }

  /**
   * Has to be called for each call, and when its buttons have got another meaning. The next key may still be meant for
   * something else.
   */
  restart(): void {
    this.#isWritingElsewhere ||= !document.hasFocus()
    this.#waitForPause()
    const hasLostButton = this.#opener !== null && document.activeElement === document.body
    // What the user types for another program must not reach the page.
    if (hasLostButton || this.#isWritingElsewhere) this.#takeFocus(this.container)
  }

  /** Removes the listeners and returns the focus. */
  close(): void {
    this.#listening.abort()
    clearTimeout(this.#pauseTimer)
    const { activeElement } = document
    const hasLostFocus = this.#isInside(activeElement) || activeElement === document.body
    if (!hasLostFocus || !this.#opener) return
    const isTypingIntoWindow = this.#isWritingElsewhere && document.hasFocus()
    if (isTypingIntoWindow) ignoreKeysUntilPause(KEYBOARD_ARM_DELAY_IN_BACKGROUND_MS)
    // The page may have removed the element in the meantime, or no element had the focus.
    const isFocusable = this.#opener.isConnected && this.#opener !== document.body && !isTypingIntoWindow
    const target = isFocusable ? this.#opener : (findOpenDialog() ?? document.querySelector('main h1'))
    if (!(target instanceof HTMLElement)) return
    target.focus({ preventScroll: true })
    ignorePressesBriefly(target)
  }

  #handleKeyDown(event: KeyboardEvent): void {
    const isInside = this.#isInside(event.target)
    if (event.key === 'Tab' && !isInOpenPopup(event) && (isInside || this.#isReady)) {
      cancelEvent(event)
      if (this.#isWritingElsewhere) return
      // In a form, the user may have meant the next field. Only a second Tab shows that they mean the call.
      if (isInside) this.#isReady = true
      else this.#waitForPause()
      this.#focusNext(event.shiftKey)
    } else if (isInside && (event.key === 'Enter' || event.key === ' ')) {
      // An early press doesn't prolong the pause. Otherwise, a user who presses again and again would never answer.
      if (!this.#isReady || event.repeat) cancelEvent(event)
    } else this.#waitForPause()
  }

  #handlePointerDown(): void {
    this.#isWritingElsewhere = false
    this.#rememberOpener()
  }

  #waitForPause(): void {
    this.#isReady = false
    clearTimeout(this.#pauseTimer)
    const delay = this.#isWritingElsewhere ? KEYBOARD_ARM_DELAY_IN_BACKGROUND_MS : KEYBOARD_ARM_DELAY_MS
    this.#pauseTimer = setTimeout(() => this.#handlePause(), delay)
  }

  #handlePause(): void {
    this.#isReady = true
    this.#isWritingElsewhere = false
    const { activeElement } = document
    const isOnButton = this.#isInside(activeElement) && activeElement !== this.container
    if (!isOnButton && !isEditableTarget({ target: activeElement })) this.#takeFocus(this.getInitialFocus())
  }

  #focusNext(isBackwards: boolean): void {
    const buttons = [...this.container.querySelectorAll<HTMLElement>('button:enabled')]
    const current = buttons.findIndex(button => button.matches(':focus'))
    const next = isBackwards ? Math.max(current, 0) - 1 : current + 1
    this.#takeFocus(buttons.at(next % buttons.length))
  }

  #takeFocus(element: HTMLElement | null | undefined): void {
    this.#rememberOpener()
    element?.focus({ preventScroll: true })
  }

  #rememberOpener(): void {
    if (!this.#isInside(document.activeElement)) this.#opener ??= document.activeElement
  }

  #isInside(target: EventTarget | null): boolean {
    return target instanceof Node && this.container.contains(target)
  }
}

function cancelEvent(event: Event): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}
