// What the service's assistant has noted of a call, as people read it.
import type { CallReport } from '@/core/service/call-reports'

export interface CallSummary {
  summary: string
  fields: { id: string; label: string; value: string }[]
}

/** Nothing where the report says nothing. Its texts come from a language model: any of them may be something else. */
export function readCallReport(report: CallReport): CallSummary | undefined {
  const summary = readText(report.summary)
  const fields = (Array.isArray(report.fields) ? report.fields : [])
    .map((field, index) => ({
      id: `${field?.key}-${index}`,
      label: typeof field?.key === 'string' ? toLabel(field.key) : '',
      value: readText(field?.value),
      order: Number.isFinite(field?.order) ? Number(field.order) : index,
    }))
    .filter(({ label, value }) => label && value)
    .sort((one, other) => one.order - other.order)
    .map(({ order: _, ...field }) => field)
  return summary || fields.length > 0 ? { summary, fields } : undefined
}

/** For whoever pastes it into the record of a patient. */
export function toPlainText({ summary, fields }: CallSummary): string {
  return [summary, ...fields.map(({ label, value }) => `${label}: ${value}`)].filter(Boolean).join('\n\n')
}

function readText(text: unknown): string {
  return typeof text === 'string' ? text.trim() : ''
}

/** `mom_nextAppointment` reads "Next Appointment". */
function toLabel(key: string): string {
  const words = key
    .replace(/^mom_/, '')
    .replace(/([a-z\d])([A-Z])/g, '$1 $2')
    .replace(/[:_-]+/g, ' ')
    .trim()
  return words ? words.charAt(0).toUpperCase() + words.slice(1) : key
}
