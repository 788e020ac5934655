// Type guards for response bodies.

const DATE_TIME = /^\d{4}-\d{2}-\d{2}T\d{2}:\d{2}:\d{2}(\.\d+)?(Z|[+-]\d{2}:\d{2})?$/

/** Checks the response to a "mark as read" request. */
export function isMarkReadResponse(body: unknown): body is { message: string; read_at: string } {
  if (!isRecord(body) || typeof body.message !== 'string' || typeof body.read_at !== 'string') return false
  return DATE_TIME.test(body.read_at) && !Number.isNaN(Date.parse(body.read_at))
}

export function isClientErrorBody(body: unknown): body is { type: 'client_error' } {
  return isRecord(body) && body.type === 'client_error'
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
