/** Moves an element to the browser's top layer, where no other element covers or clips it. Can be passed as a `ref`. */
export function moveToTopLayer(element: HTMLElement | null): void {
  if (!element?.showPopover) return
  element.popover = 'manual'
  element.showPopover()
}
