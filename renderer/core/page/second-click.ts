/** For `onClickCapture` where another button may come up under the pointer: a double click is one press. */
export function dropSecondClick(event: Pick<MouseEvent, 'detail' | 'stopPropagation'>): void {
  if (event.detail > 1) event.stopPropagation()
}
