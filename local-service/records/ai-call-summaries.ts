import type { AiCallSummary } from '@/core/service/call-reports'
import type { ServiceContext } from '../record-types'
import { defineRoutes, HttpError } from '../route-table'
import calls from './calls'

/** The AI summaries of calls. Every second call with a transcript has one. */
export default function aiCallSummaries({ get }: ServiceContext) {
  const { collection } = get(calls)
  const mixedUp = new Set<number>()

  return {
    /** From now on, responds with the summary of another call instead of this one. */
    mixUp: (callId: number) => void mixedUp.add(callId),
    routes: defineRoutes({
      'GET /tevra/call-analytics/v1/report': ({ person, address }) => {
        const call = collection.find(person, address.searchParams.get('call_id') ?? '')
        if (!call.transcript_id || call.id % 2 === 1) {
          throw new HttpError(404, { message: 'There is no report.', error: 'not_found' })
        }
        const id = mixedUp.has(call.id) ? call.id + 2 : call.id
        return createSummary(id, call.pbx_id, call.from.caller_id || 'A caller')
      },
    }),
  }
}

/** Creates a summary. The app must sort its fields by `order`. */
function createSummary(call_id: number, pbx_id: number, caller: string): AiCallSummary {
  return {
    call_id,
    pbx_id,
    summary: `${caller} wanted to move an appointment, and was given another one in the morning.`,
    fields: [
      { key: 'mom_nextAppointment', value: 'Thursday, 9:30', order: 2 },
      { key: 'mom_reason_for_call', value: 'Appointment', order: 1 },
      { key: 'mom_insurance', value: ' ', order: 3 },
    ],
  }
}
