// A click is told by the selector of what was clicked, and labels may name people.

interface UiBreadcrumb {
  category?: string | undefined
  message?: string | undefined
}

/** A quoted label, up to where the next selector begins or the text ends. */
const LABEL = /\[(aria-label|title|alt)="[\s\S]*?"\](?=\[(?:type|name|title|alt)=| > |$)/g

export function scrubUiBreadcrumb<Crumb extends UiBreadcrumb>(breadcrumb: Crumb): Crumb {
  const { category, message } = breadcrumb
  if (!category?.startsWith('ui.') || !message) return breadcrumb
  return { ...breadcrumb, message: message.replace(LABEL, '[$1="[Filtered]"]') }
}

interface RecordedEvent {
  data?: unknown
}

/** The same for the breadcrumbs of a recording. */
export function scrubReplayBreadcrumb<Event extends RecordedEvent>(event: Event): Event {
  const { data } = event
  if (!isBreadcrumbData(data)) return event
  return { ...event, data: { ...data, payload: scrubUiBreadcrumb(data.payload) } }
}

function isBreadcrumbData(data: unknown): data is { tag: 'breadcrumb'; payload: UiBreadcrumb } {
  return typeof data === 'object' && data !== null && 'tag' in data && data.tag === 'breadcrumb'
}
