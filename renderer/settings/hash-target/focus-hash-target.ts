const HEADINGS = 'h1, h2, h3, h4, h5, h6, [role="heading"]'

/**
 * Focuses a block that a link leads to, although the Tab key can't reach it. Returns false if that fails. The block
 * gets the attributes that it needs for the focus. They are removed when another element gets the focus, but not when
 * the window loses it.
 */
export function focusHashTarget(element: HTMLElement): boolean {
  const undoSteps: (() => void)[] = []
  const undo = () => {
    for (const step of undoSteps.splice(0)) step()
  }
  const setTemporaryAttribute = (target: Element, name: string, value: string) => {
    target.setAttribute(name, value)
    undoSteps.push(() => target.removeAttribute(name))
  }

  if (!element.hasAttribute('tabindex') && element.tabIndex < 0) {
    setTemporaryAttribute(element, 'tabindex', '-1')
    const title = isNamed(element) ? undefined : findTitle(element)
    if (title) {
      if (!title.id) setTemporaryAttribute(title, 'id', `${element.id}-hash-heading`)
      setTemporaryAttribute(element, 'aria-labelledby', title.id)
      if (!element.hasAttribute('role')) setTemporaryAttribute(element, 'role', 'group')
    }
  }
  setTemporaryAttribute(element, 'data-hash-target-focus', '')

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
  const isAccessible = (part: Element) => !part.closest('[aria-hidden="true"]')
  const headings = [...element.querySelectorAll(HEADINGS)]
  return (
    headings.find(isAccessible) ??
    [...element.querySelectorAll('*')].find(part => isAccessible(part) && hasOwnText(part))
  )
}

function hasOwnText(element: Element): boolean {
  return [...element.childNodes].some(
    ({ nodeType, nodeValue }) => nodeType === Node.TEXT_NODE && nodeValue?.trim(),
  )
}
