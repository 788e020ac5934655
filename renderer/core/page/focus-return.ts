let target: HTMLElement | null = null

/** Names what has the focus after the next change of section, where that is not the new page's heading. */
export function setFocusReturnTarget(element: HTMLElement | null): void {
  target = element
}

export function hasFocusReturnTarget(): boolean {
  return target !== null
}

/** Hands the element out once. */
export function takeFocusReturnTarget(): HTMLElement | null {
  const taken = target
  target = null
  return taken
}
