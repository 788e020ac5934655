// What is said when the service has refused something about a phone.
import { readRefusal } from '@/core/http/refusal'
import { showErrorToast } from '@/core/page/toasts'

const LONGEST_TEXT = 500

/** In the service's own words, as far as it has some. */
export function describeDeviceFailure(failure: unknown, otherwise: string): string {
  const { messages } = readRefusal(failure)
  const whole = messages.filter(({ field }) => !field).map(({ text }) => text)
  const fields = messages.map(({ field, text }) => (field ? `${field}: ${text}` : text))
  const text = whole.length > 0 ? whole.join(', ') : fields.join('\n')
  return (text.length > LONGEST_TEXT ? `${text.slice(0, LONGEST_TEXT - 1)}…` : text) || otherwise
}

export function tellDeviceFailure(title: string, failure: unknown, otherwise: string): void {
  showErrorToast({ message: title, description: describeDeviceFailure(failure, otherwise) })
}
