// What the service says about a change that it refuses. It has several ways of saying it.
import { isApiFailure } from './take-answer'

interface RefusalMessage {
  /** The field of the form that it is about; none where it is about the whole. */
  field?: string
  text: string
}

/** @public */
export interface Refusal {
  /** 0 when no answer came. */
  status: number
  messages: RefusalMessage[]
}

/** Whatever else the body of a refusal may hold. */
const NO_FIELDS = ['type', 'code', 'status', 'title']
const ABOUT_THE_WHOLE = ['message', 'detail', 'non_field_errors', 'errors']

export function readRefusal(failure: unknown): Refusal {
  if (!isApiFailure(failure)) return { status: 0, messages: [] }
  const { status, data } = failure
  if (isTrouble(status, data)) return { status, messages: [] }
  if (typeof data !== 'object' || data === null)
    return { status, messages: toTexts(data).map(text => ({ text })) }
  const body: Record<string, unknown> = { ...data }
  const whole = ABOUT_THE_WHOLE.flatMap(name => toTexts(body[name])).map(text => ({ text }))
  const listed = Array.isArray(body.parameters) ? body.parameters.flatMap(toParameterMessage) : []
  const named = Object.entries(body)
    .filter(([name]) => ![...NO_FIELDS, ...ABOUT_THE_WHOLE, 'parameters'].includes(name))
    .flatMap(([field, value]) => toTexts(value).map(text => ({ field, text })))
  return { status, messages: [...whole, ...listed, ...named] }
}

/** By field, for the places under them; what is about the whole stands under `''`. */
export function groupByField({ messages }: Refusal): Record<string, string> {
  const groups: Record<string, string> = {}
  for (const { field = '', text } of messages)
    groups[field] = groups[field] ? `${groups[field]} ${text}` : text
  return groups
}

/** All of it in one line, each sentence once. @public */
export function joinMessages({ messages }: Refusal): string {
  return [...new Set(messages.map(({ text }) => text))].join(' ')
}

/** The service has failed, or what stands before it has answered with a page: neither is about what was sent. */
function isTrouble(status: number, data: unknown): boolean {
  return status >= 500 || (typeof data === 'string' && data.trimStart().startsWith('<'))
}

function toParameterMessage(parameter: unknown): RefusalMessage[] {
  if (typeof parameter !== 'object' || parameter === null) return []
  const { name, message }: { name?: unknown; message?: unknown } = parameter
  const field = typeof name === 'string' && name ? { field: name } : {}
  return toTexts(message).map(text => ({ ...field, text }))
}

function toTexts(value: unknown): string[] {
  const texts = (Array.isArray(value) ? value : [value]).map(entry => readDetail(entry) ?? entry)
  return texts.filter(text => typeof text === 'string' && text.trim() !== '').map(text => text.trim())
}

/** `{ detail: 'Taken' }`: several of them follow each other as sentences. */
function readDetail(entry: unknown): string | undefined {
  const detail = typeof entry === 'object' && entry !== null && 'detail' in entry && entry.detail
  const words = typeof detail === 'string' ? detail.trim().replace(/[.!?]+$/, '') : ''
  return words ? `${words}.` : undefined
}
