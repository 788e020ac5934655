// Removes labels from breadcrumbs. They contain the selectors of clicked elements, which include labels.
import { redactSelectorLabels } from '../private-data'

interface UiBreadcrumb {
  category?: string | undefined
  message?: string | undefined
}

export function scrubUiBreadcrumb<Crumb extends UiBreadcrumb>(breadcrumb: Crumb): Crumb {
  const { category, message } = breadcrumb
  if (!category?.startsWith('ui.') || !message) return breadcrumb
  return { ...breadcrumb, message: redactSelectorLabels(message) }
}

interface RecordedEvent {
  data?: unknown
}

/** Hides labels in the breadcrumbs of a recorded session. */
export function scrubReplayBreadcrumb<Event extends RecordedEvent>(event: Event): Event {
  const { data } = event
  if (!isBreadcrumbData(data)) return event
  return { ...event, data: { ...data, payload: scrubUiBreadcrumb(data.payload) } }
}

function isBreadcrumbData(data: unknown): data is { tag: 'breadcrumb'; payload: UiBreadcrumb } {
  return typeof data === 'object' && data !== null && 'tag' in data && data.tag === 'breadcrumb'
}
