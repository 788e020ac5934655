const HEADINGS = 'h1, h2, h3, h4, h5, h6, [role="heading"]'

/**
 * Gives the keyboard to a block that a link leads to, although nobody can reach it by Tab. What that needs is taken
 * away again when the focus moves on; a window that merely loses the focus keeps it.
 */
export function focusHashTarget(element: HTMLElement): boolean {
  const undoSteps: (() => void)[] = []
  const undo = () => {
    for (const step of undoSteps.splice(0)) step()
  }
  const mark = (marked: Element, name: string, value: string) => {
    marked.setAttribute(name, value)
    undoSteps.push(() => marked.removeAttribute(name))
  }

  if (!element.hasAttribute('tabindex') && element.tabIndex < 0) {
    mark(element, 'tabindex', '-1')
    const title = isNamed(element) ? undefined : findTitle(element)
    if (title) {
      if (!title.id) mark(title, 'id', `${element.id}-hash-heading`)
      mark(element, 'aria-labelledby', title.id)
      if (!element.hasAttribute('role')) mark(element, 'role', 'group')
    }
  }
  mark(element, 'data-hash-target-focus', '')

  element.focus({ preventScroll: true })
  if (document.activeElement !== element) {
    undo()
    return false
  }
  const onBlur = () => {
    if (!document.hasFocus() || document.activeElement === element) return
    element.removeEventListener('blur', onBlur)
    undo()
  }
  element.addEventListener('blur', onBlur)
  return true
}

function isNamed(element: Element): boolean {
  return hasOwnText(element) || element.hasAttribute('aria-label') || element.hasAttribute('aria-labelledby')
}

function findTitle(element: Element): Element | undefined {
  const isHeard = (part: Element) => !part.closest('[aria-hidden="true"]')
  const headings = [...element.querySelectorAll(HEADINGS)]
  return (
    headings.find(isHeard) ??
    [...element.querySelectorAll('*')].find(part => isHeard(part) && hasOwnText(part))
  )
}

function hasOwnText(element: Element): boolean {
  return [...element.childNodes].some(
    ({ nodeType, nodeValue }) => nodeType === Node.TEXT_NODE && nodeValue?.trim(),
  )
}
