import { isEditableTarget, isInOpenPopup } from '@/core/keyboard/key-target'

/** After this time without a key press, the next key is meant for the incoming call. */
const KEYBOARD_ARM_DELAY_MS = 500
/** Earlier clicks are ignored. They were meant for the page, or are the second click of a double click. */
const CLICK_DELAY_MS = 300

/**
 * Shares the keyboard between the page and an incoming call that appears while the user may be typing. Typed keys
 * still reach the page, and an Enter that was meant for the page neither answers nor declines the call. After a pause
 * in typing, the focus moves to the choices, unless it is in a text field. From there, the Tab key moves it.
 */
export class IncomingCallFocus {
  readonly #listening = new AbortController()
  /** The element that gets the focus back when the call is gone. */
  #opener: Element | null = null
  #isResting = false
  /** Whether the user moved to the choices deliberately, with Tab or the pointer. */
  #isMeant = false
  #restTimer: ReturnType<typeof setTimeout> | undefined
  readonly #clickTimer: ReturnType<typeof setTimeout>

  constructor(
    private readonly choices: HTMLElement,
    private readonly findStart: () => HTMLElement | null,
  ) {
    // These listeners must run first, since an open dialog would take the focus back.
    const options = { capture: true, signal: this.#listening.signal }
    window.addEventListener('keydown', event => this.#hearKey(event), options)
    const keepFocus = (event: Event) => this.#isHere(event.target) && event.stopImmediatePropagation()
    window.addEventListener('focusin', keepFocus, options)
    choices.addEventListener('pointerdown', () => this.#noteIntent(), options)
    choices.style.pointerEvents = 'none'
    this.#clickTimer = setTimeout(() => choices.style.removeProperty('pointer-events'), CLICK_DELAY_MS)
    this.#wait()
  }

  /** Removes the listeners and returns the focus. */
  close(): void {
    this.#listening.abort()
    clearTimeout(this.#restTimer)
    clearTimeout(this.#clickTimer)
    const { activeElement } = document
    const isLost = this.#isHere(activeElement) || activeElement === document.body
    if (!isLost || !this.#opener) return
    // The page may have removed the element in the meantime, or no element had the focus.
    const isFocusable = this.#opener.isConnected && this.#opener !== document.body
    const target = isFocusable ? this.#opener : document.querySelector('main h1')
    if (target instanceof HTMLElement) target.focus({ preventScroll: true })
  }

  #hearKey(event: KeyboardEvent): void {
    const isHere = this.#isHere(event.target)
    if (event.key === 'Tab') {
      if (isInOpenPopup(event) || !(isHere || this.#isResting)) return
      swallow(event)
      this.#noteIntent()
      this.#focusNext(event.shiftKey)
      return
    }
    if (isHere && (event.key === 'Enter' || event.key === ' ')) {
      if (this.#isMeant || (this.#isResting && !event.repeat)) return
      swallow(event)
    }
    this.#wait()
  }

  #wait(): void {
    this.#isResting = false
    clearTimeout(this.#restTimer)
    this.#restTimer = setTimeout(() => this.#rest(), KEYBOARD_ARM_DELAY_MS)
  }

  #rest(): void {
    this.#isResting = true
    const { activeElement } = document
    if (this.#isHere(activeElement) || isEditableTarget({ target: activeElement })) return
    this.#opener = activeElement
    this.findStart()?.focus()
  }

  #noteIntent(): void {
    this.#isMeant = true
    if (!this.#isHere(document.activeElement)) this.#opener = document.activeElement
  }

  #focusNext(isBackwards: boolean): void {
    const buttons = [...this.choices.querySelectorAll<HTMLElement>('button:enabled')]
    const current = buttons.findIndex(button => button.matches(':focus'))
    const next = isBackwards ? Math.max(current, 0) - 1 : current + 1
    buttons.at(next % buttons.length)?.focus()
  }

  #isHere(target: EventTarget | null): boolean {
    return target instanceof Node && this.choices.contains(target)
  }
}

function swallow(event: Event): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}
