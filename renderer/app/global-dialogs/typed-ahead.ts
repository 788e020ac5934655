import { isEditableTarget } from '@/core/keyboard/key-target'

/**
 * Stores what the user types before a dialog has loaded, and enters it into the first field that the dialog focuses.
 * Returns a function that stops this.
 */
export function bufferTypedText(): () => void {
  const abortController = new AbortController()
  const options = { capture: true, signal: abortController.signal }
  let typed = ''
  const handleKey = (event: KeyboardEvent) => {
    const isText = event.key.length === 1 && !event.ctrlKey && !event.metaKey && !event.altKey
    if (!isText || isEditableTarget(event) || isInDialog(event)) return
    // The space bar would press the focused button.
    event.preventDefault()
    event.stopPropagation()
    typed += event.key
  }
  const handleFocus = (event: FocusEvent) => {
    if (!isInDialog(event)) return
    abortController.abort()
    // Unlike a new `value`, this command reports the text to React, and the user can undo it.
    if (typed && isEditableTarget(event)) document.execCommand('insertText', false, typed)
  }
  window.addEventListener('keydown', handleKey, options)
  window.addEventListener('focusin', handleFocus, options)
  return () => abortController.abort()
}

function isInDialog({ target }: Event): boolean {
  return target instanceof Element && target.closest('[role="dialog"]') !== null
}
