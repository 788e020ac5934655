// Removes private data from breadcrumbs and session recordings. Breadcrumbs contain the selectors of clicked elements,
// which include labels. Recordings also contain the URLs of loaded files.
import { redactSelectorLabels, redactUrlSecretsInObject } from '../private-data'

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

/** Hides labels and the secrets of URLs in an event of a recorded session. */
export function scrubReplayEvent<Event extends RecordedEvent>(event: Event): Event {
  const { data } = event
  const scrubbed = isBreadcrumbData(data)
    ? { ...event, data: { ...data, payload: scrubUiBreadcrumb(data.payload) } }
    : event
  return redactUrlSecretsInObject(scrubbed)
}

function isBreadcrumbData(data: unknown): data is { tag: 'breadcrumb'; payload: UiBreadcrumb } {
  return typeof data === 'object' && data !== null && 'tag' in data && data.tag === 'breadcrumb'
}
