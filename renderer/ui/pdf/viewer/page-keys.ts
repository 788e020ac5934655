import { isEditableTarget, isInOpenPopup } from '@/core/page/key-target'

/** In these the arrows have a use of their own. */
const PAGE_KEY_EXCLUDED_ROLES = '[role="slider"], [role="tablist"], [role="radiogroup"], [role="grid"]'

/** Whether an arrow turns the page: pressed in the viewer, in the dialog around it, or nowhere in particular. */
export function shouldHandlePageKey(event: KeyboardEvent, panel: Element | null): boolean {
  if (event.defaultPrevented || event.altKey || event.ctrlKey || event.metaKey) return false
  if (isEditableTarget(event) || isInOpenPopup(event)) return false
  const { target } = event
  if (!(target instanceof Element) || target.matches('body, html')) return true
  if (!panel || target.closest(PAGE_KEY_EXCLUDED_ROLES)) return false
  return panel.contains(target) || Boolean(panel.closest('[role="dialog"]')?.contains(target))
}
