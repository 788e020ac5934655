/** Ignores the second click of a double click, which may hit a button that has just appeared. For `onClickCapture`. */
export function stopSecondClickPropagation(event: Pick<MouseEvent, 'detail' | 'stopPropagation'>): void {
  if (event.detail > 1) event.stopPropagation()
}
