// What is said when the service has refused to change a phone number.
import { readRefusal } from '@/core/http/refusal'
import { showErrorToast } from '@/core/page/toasts'

/** What is wrong with a field is told with its name, for those that a form may not show. */
export function tellRefusal(failure: unknown, message: string): void {
  const { messages } = readRefusal(failure)
  const lines = messages.map(({ field, text }) => (field ? `${field}: ${text}` : text))
  showErrorToast({ message, description: lines.join('\n') || undefined })
}
