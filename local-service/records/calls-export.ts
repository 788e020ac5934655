import { randomUUID } from 'node:crypto'
import type { CallsExportFilters, CallsExportJob } from '@/core/service/calls'
import type { ServiceContext } from '../record-types'
import { defineRoutes, HttpError } from '../route-table'
import type { SeedUser } from '../seed'
import { getCallPartyNames } from './call-history/call-parties'
import calls from './calls'

interface Job {
  person: SeedUser
  filters: CallsExportFilters
  startedAt: number
}

/** The possible results of a job. */
const OUTCOMES = ['completed', 'failed', 'forgotten', 'a million rows'] as const

/**
 * Exports calls as CSV. A job runs in the background. Clients request its status, which finally contains the address of
 * the file.
 */
export default function callsExport({ pbx, now, get }: ServiceContext) {
  const { collection } = get(calls)
  const jobs = new Map<string, Job>()
  const jobOutcome: { seconds: number; outcome: string } = { seconds: 1, outcome: 'completed' }

  function getJobStatus(job_id: string, { startedAt, person, filters }: Job): CallsExportJob {
    if (now() < startedAt + jobOutcome.seconds * 1000) return { job_id, status: 'processing' }
    if (jobOutcome.outcome === 'failed') return { job_id, status: 'failed' }
    const rows = createCsvRows(person, filters)
    const path = `/${job_id}.csv`
    pbx?.documents.set(path, { name: 'calls.csv', text: rows.join('\n') })
    return {
      job_id,
      status: 'completed',
      row_count: jobOutcome.outcome === 'a million rows' ? 1_000_000 : rows.length - 1,
      download_url: pbx ? pbx.url.replace('wss:', 'https:') + path : null,
      file_name: 'exports/calls.csv',
    }
  }

  function createCsvRows(person: SeedUser, filters: CallsExportFilters): string[] {
    const { pbxIds, startDate, endDate, direction, answered, hasVoicemail } = filters
    const quote = (text = '') => `"${text.replaceAll('"', '""')}"`
    const rows = collection
      .of(person)
      .filter(call => pbxIds.includes(call.pbx_id))
      .filter(call => call.started_at >= startDate && call.started_at <= endDate)
      .filter(call => !direction || call.direction === direction)
      .filter(call => answered === undefined || call.is_missed !== answered)
      .filter(call => hasVoicemail === undefined || Boolean(call.voicemail_id) === hasVoicemail)
      .map(({ started_at, from, to, duration_in_seconds }) =>
        [
          started_at,
          quote(getCallPartyNames(from)[0]),
          quote(getCallPartyNames(to)[0]),
          duration_in_seconds,
        ].join(','),
      )
    return ['started_at,from,to,duration_in_seconds', ...rows]
  }

  return {
    jobOutcome,
    fields: { exportOutcome: [...OUTCOMES] },
    commands: {
      'Call exports take {seconds} seconds': ({ seconds }: { seconds: number }) => {
        jobOutcome.seconds = seconds
      },
      'The result of call exports is: {exportOutcome}': ({ read }: { read: (field: string) => string }) => {
        jobOutcome.outcome = read('exportOutcome')
      },
    },
    routes: defineRoutes({
      'POST /app/v1/reporting/calls/export/': ({ person, read }) => {
        const job_id = randomUUID()
        jobs.set(job_id, { person, filters: read('filters') as CallsExportFilters, startedAt: now() })
        return { job_id }
      },
      'GET /app/v1/reporting/calls/export/status/': ({ person, address }) => {
        const job_id = address.searchParams.get('job_id') ?? ''
        const job = jobs.get(job_id)
        if (job?.person !== person || jobOutcome.outcome === 'forgotten') {
          throw new HttpError(404, { message: 'Not found.' })
        }
        return getJobStatus(job_id, job)
      },
    }),
  }
}
