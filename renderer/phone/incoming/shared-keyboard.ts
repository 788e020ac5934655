import { isEditableTarget, isInOpenPopup } from '@/core/page/key-target'

/** After so long without a key, the next one is meant for what has come up. */
const KEYBOARD_ARM_DELAY_MS = 500
/** Nobody reacts sooner: such a click was meant for what stood there before, or is the second of two. */
const CLICK_DELAY_MS = 300

/**
 * An incoming call covers the page of somebody who may be typing. What is typed on still reaches the page, and an
 * Enter that was meant for it neither answers nor declines. Once the hands have rested, the focus comes here, unless
 * it is in a text field: from there the Tab key leads here.
 */
export class SharedKeyboard {
  readonly #listening = new AbortController()
  /** What has the focus again afterwards. */
  #opener: Element | null = null
  #isResting = false
  /** The user has come here on purpose. */
  #isMeant = false
  #restTimer: ReturnType<typeof setTimeout> | undefined
  readonly #clickTimer: ReturnType<typeof setTimeout>

  constructor(
    private readonly choices: HTMLElement,
    private readonly findStart: () => HTMLElement | null,
  ) {
    // At the window, before all others: a dialog below would take the keyboard back.
    const options = { capture: true, signal: this.#listening.signal }
    window.addEventListener('keydown', event => this.#hearKey(event), options)
    const keepFocus = (event: Event) => this.#isHere(event.target) && event.stopImmediatePropagation()
    window.addEventListener('focusin', keepFocus, options)
    choices.addEventListener('pointerdown', () => this.#noteIntent(), options)
    choices.style.pointerEvents = 'none'
    this.#clickTimer = setTimeout(() => choices.style.removeProperty('pointer-events'), CLICK_DELAY_MS)
    this.#wait()
  }

  /** Gives the focus back. */
  close(): void {
    this.#listening.abort()
    clearTimeout(this.#restTimer)
    clearTimeout(this.#clickTimer)
    const { activeElement } = document
    const isLost = this.#isHere(activeElement) || activeElement === document.body
    if (isLost && this.#opener instanceof HTMLElement) this.#opener.focus({ preventScroll: true })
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
