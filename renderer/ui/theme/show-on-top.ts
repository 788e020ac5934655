/** A `ref` that lifts an element above everything that covers or clips its surroundings, where the browser can. */
export function showOnTop(element: HTMLElement | null): void {
  if (!element?.showPopover) return
  element.popover = 'manual'
  element.showPopover()
}
