// Exports calls as CSV. The service creates the file in the background, while the app polls the status on any page
// and then saves the file. Only one export runs at a time.
import { atom, getDefaultStore } from 'jotai'
import { appToaster, showErrorToast, showSuccessToast } from '@/core/announcements/toasts'
import { deepEqual } from '@/core/formats/deep-equal'
import { deployment } from '@/core/platform/deployment'
import type { CallsExportFilters, CallsExportJob } from '@/core/service/calls'
import { getApiFamilies } from '@/core/session/use-api'
import { appI18n } from '@/core/texts/app-i18n'
import { downloadCallsExport, isAllowedExportUrl } from './export-file'

type Status = 'idle' | 'starting' | 'pending' | 'processing' | 'completed' | 'failed'

const FAST_POLL_INTERVAL_MS = 2_000
const SLOW_POLL_INTERVAL_MS = 5_000
const FAST_POLLING_DURATION_MS = 30_000
const TIMEOUT_MS = 15 * 60_000
/** How long the service may be unavailable before the export counts as failed. */
const MAX_OUTAGE_MS = 60_000
const MAX_ROWS = 1_000_000

const PROGRESS_TOAST = 'calls-export-progress'

const ERRORS = {
  tooMany: 'calls.export.errorTooMany',
  invalid: 'calls.export.errorInvalid',
  notFound: 'calls.export.errorNotFound',
  notStarted: 'calls.export.errorGeneric',
  unknownProgress: 'calls.export.errorStatusCheck',
} as const

const store = getDefaultStore()
let lastFilters: CallsExportFilters | undefined

export const callsExportStatusAtom = atom<Status>('idle')

export async function exportCalls(filters: CallsExportFilters): Promise<void> {
  lastFilters = filters
  store.set(callsExportStatusAtom, 'starting')
  const response = await getApiFamilies().calls.startCallsExport(filters)
  if (!response.ok)
    return failExport(
      response.status === 429 ? 'tooMany' : response.status === 400 ? 'invalid' : 'notStarted',
    )
  store.set(callsExportStatusAtom, 'pending')
  appToaster.create({
    id: PROGRESS_TOAST,
    type: 'loading',
    title: appI18n.t('calls.export.toastProcessingTitle'),
    description: appI18n.t('calls.export.toastProcessingDescription'),
    duration: Number.POSITIVE_INFINITY,
    closable: true,
  })
  await pollJob(response.data.job_id)
}

/** Allows another export if the list doesn't show the exported calls. Must not be called during an export. */
export function allowNewExportIfFiltersChanged(shownFilters: CallsExportFilters | undefined): void {
  if (!deepEqual(shownFilters, lastFilters)) store.set(callsExportStatusAtom, 'idle')
}

export function isExporting(status: Status): boolean {
  return ['starting', 'pending', 'processing'].includes(status)
}

async function pollJob(jobId: string): Promise<void> {
  const startedAt = Date.now()
  let lastResponseAt = startedAt
  while (Date.now() - startedAt <= TIMEOUT_MS) {
    const interval =
      Date.now() - startedAt > FAST_POLLING_DURATION_MS ? SLOW_POLL_INTERVAL_MS : FAST_POLL_INTERVAL_MS
    await new Promise(resolve => setTimeout(resolve, interval))
    const response = await getApiFamilies().calls.getCallsExportStatus(jobId)
    if (response.status === 404) return failExport('notFound')
    if (response.ok) {
      lastResponseAt = Date.now()
      const { status } = response.data
      if (status === 'completed') return finishExport(response.data)
      if (status === 'failed') return failExport()
      // Other statuses are unknown to this version of the client. The job may still complete.
      if (status === 'pending' || status === 'processing') store.set(callsExportStatusAtom, status)
    } else if (Date.now() - lastResponseAt > MAX_OUTAGE_MS) break
  }
  failExport('unknownProgress')
}

async function finishExport({ download_url, file_name, row_count }: CallsExportJob): Promise<void> {
  const isSaved =
    download_url &&
    isAllowedExportUrl(download_url, deployment.exportFileDomains) &&
    (await downloadCallsExport(download_url, file_name?.split('/').at(-1) ?? ''))
  if (!isSaved) return failExport()
  store.set(callsExportStatusAtom, 'completed')
  appToaster.dismiss(PROGRESS_TOAST)
  const isTruncated = (row_count ?? 0) >= MAX_ROWS
  showSuccessToast({
    message: appI18n.t(isTruncated ? 'calls.export.successTruncated' : 'calls.export.success'),
  })
}

function failExport(error?: keyof typeof ERRORS): void {
  store.set(callsExportStatusAtom, 'failed')
  appToaster.dismiss(PROGRESS_TOAST)
  showErrorToast({
    message: appI18n.t('calls.export.error'),
    description: error && appI18n.t(ERRORS[error]),
  })
}
