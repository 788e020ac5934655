// Reads why the service rejected a change. Its error responses have several formats.
import { appI18n } from '@/core/texts/app-i18n'
import { UnknownOutcomeError } from './create-once'
import { isFailedApiResponse } from './unwrap-response'

interface ApiErrorMessage {
  /** Name of the field that the message is about. General messages have none. */
  field?: string
  text: string
}

/** @public */
export interface ApiErrorDetails {
  /** 0 without a response. */
  status: number
  messages: ApiErrorMessage[]
}

const GENERAL_MESSAGES = ['message', 'detail', 'non_field_errors', 'errors']
const NON_FIELD_NAMES = ['type', 'code', 'status', 'title', 'parameters', ...GENERAL_MESSAGES]
const MAX_TEXT_LENGTH = 500

export function readApiErrorDetails(failure: unknown): ApiErrorDetails {
  if (
    failure instanceof UnknownOutcomeError ||
    (isFailedApiResponse(failure) && failure.problem === 'UNCONFIRMED')
  ) {
    return { status: 0, messages: [{ text: appI18n.t('common.maybeSaved') }] }
  }
  if (!isFailedApiResponse(failure)) return { status: 0, messages: [] }
  const { status, data } = failure
  return { status, messages: isOutage(status, data) ? [] : removeDuplicateMessages(readMessages(data)) }
}

/** Returns one text for each field. The general messages are under `''`. */
export function groupErrorsByField({ messages }: ApiErrorDetails): Record<string, string> {
  const groups: Record<string, string> = {}
  for (const { field = '', text } of messages) {
    const previous = groups[field]
    // Sentences follow each other without a comma.
    const separator = /[.!?]$/.test(previous ?? '') ? ' ' : ', '
    groups[field] = previous ? previous + separator + text : text
  }
  return groups
}

/**
 * Formats why a change was rejected: the general messages, then a line for each field, such as `number: Already in
 * use`. Returns an empty text if the service gives no reason.
 */
export function formatApiError(failure: unknown): string {
  const { '': general, ...fields } = groupErrorsByField(readApiErrorDetails(failure))
  const lines = Object.entries(fields).map(([field, text]) => formatMessage({ field, text }))
  const text = [...(general ? [general] : []), ...lines].join('\n')
  return text.length > MAX_TEXT_LENGTH ? `${text.slice(0, MAX_TEXT_LENGTH - 1)}…` : text
}

/**
 * Returns whether the response is from a failing service, or a web page from a proxy. Neither says anything about the
 * values that were sent.
 */
function isOutage(status: number, data: unknown): boolean {
  return status >= 500 || (typeof data === 'string' && data.trimStart().startsWith('<'))
}

interface Parent {
  /** Whether the response contains a message outside of the nested record. */
  hasReason: boolean
}

function readMessages(value: unknown, parent?: Parent): ApiErrorMessage[] {
  if (typeof value === 'string') return value.trim() ? [{ text: value.trim() }] : []
  if (Array.isArray(value)) return value.flatMap(entry => readMessages(entry, parent))
  return typeof value === 'object' && value !== null ? readRecord({ ...value }, parent) : []
}

function readRecord(record: Record<string, unknown>, parent?: Parent): ApiErrorMessage[] {
  const general = GENERAL_MESSAGES.flatMap(name => readMessages(record[name], { hasReason: true }))
  const hasReason = general.length > 0 || parent?.hasReason === true
  // If the response also contains a message, single texts in nested records are data, such as names and links.
  const isMessage = (value: unknown) => !parent || !hasReason || typeof value !== 'string'
  const named = Object.entries(record)
    .filter(([name, value]) => !NON_FIELD_NAMES.includes(name) && isMessage(value))
    .flatMap(([field, value]) =>
      readMessages(value, { hasReason }).map(message => ({ field, text: formatMessage(message) })),
    )
  const parameters = Array.isArray(record.parameters) ? record.parameters.flatMap(readParameter) : []
  return [...(parent ? general.map(endSentence) : general), ...parameters, ...named]
}

function readParameter(parameter: unknown): ApiErrorMessage[] {
  if (typeof parameter !== 'object' || parameter === null) return []
  const { name, message }: { name?: unknown; message?: unknown } = parameter
  const field = typeof name === 'string' && name ? name : 'field'
  return readMessages(message).map(({ text }) => ({ field, text }))
}

function formatMessage({ field, text }: ApiErrorMessage): string {
  return field ? `${field}: ${text}` : text
}

/** Removes repeated messages for the same field, and general messages that equal that of a field. */
function removeDuplicateMessages(messages: readonly ApiErrorMessage[]): ApiErrorMessage[] {
  return messages.filter(
    ({ field, text }, index) =>
      !messages.some(
        (other, otherIndex) => other.text === text && (other.field === field ? otherIndex < index : !field),
      ),
  )
}

/** Ends a message with a period, because the messages of nested records are joined to one text. */
function endSentence({ text, ...message }: ApiErrorMessage): ApiErrorMessage {
  return { ...message, text: `${text.replace(/[.!?]+$/, '')}.` }
}
