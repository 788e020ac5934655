import { isEditableTarget, isInOpenPopup } from '@/core/keyboard/key-target'

/** Elements with these roles use the arrow keys themselves. */
const PAGE_KEY_EXCLUDED_ROLES = '[role="slider"], [role="tablist"], [role="radiogroup"], [role="grid"]'

/** Returns whether an arrow key turns the page: it must be pressed in the viewer, in its dialog, or without a focus. */
export function shouldHandlePageKey(event: KeyboardEvent, panel: Element | null): boolean {
  if (event.defaultPrevented || event.altKey || event.ctrlKey || event.metaKey) return false
  if (isEditableTarget(event) || isInOpenPopup(event)) return false
  const { target } = event
  if (!(target instanceof Element) || target.matches('body, html')) return true
  if (!panel || target.closest(PAGE_KEY_EXCLUDED_ROLES)) return false
  return panel.contains(target) || Boolean(panel.closest('[role="dialog"]')?.contains(target))
}
