let target: HTMLElement | null = null

/** Sets the element that gets the focus after the next page change. By default, that is the heading of the new page. */
export function setFocusReturnTarget(element: HTMLElement | null): void {
  target = element
}

export function hasFocusReturnTarget(): boolean {
  return target !== null
}

/** Returns the element that was set, and forgets it. */
export function consumeFocusReturnTarget(): HTMLElement | null {
  const element = target
  target = null
  return element
}
