// Exports calls as CSV. The service creates the file in the background, while the app polls the status on any page
// and then saves the file. Only one export runs at a time.
import { atom, getDefaultStore } from 'jotai'
import { appToaster, showErrorToast, showSuccessToast } from '@/core/announcements/toasts'
import { deployment } from '@/core/platform/deployment'
import type { CallsExportFilters, CallsExportJob } from '@/core/service/calls'
import { getApiFamilies } from '@/core/session/use-api'
import { appI18n } from '@/core/texts/app-i18n'
import { downloadCallsExport, isAllowedExportUrl } from './export-file'

type Status = 'idle' | 'starting' | 'pending' | 'processing' | 'completed' | 'failed'

const FIRST_WAIT_MS = 2_000
const LATER_WAIT_MS = 5_000
const LATER_MS = 30_000
const GIVEN_UP_AFTER_MS = 15 * 60_000
/** How long the service may be unavailable before the export counts as failed. */
const PATIENCE_MS = 60_000
const MOST_ROWS = 1_000_000

const PROGRESS_TOAST = 'calls-export-progress'

const ERRORS = {
  tooMany: 'calls.export.errorTooMany',
  invalid: 'calls.export.errorInvalid',
  notFound: 'calls.export.errorNotFound',
  notStarted: 'calls.export.errorGeneric',
  unknownProgress: 'calls.export.errorStatusCheck',
} as const

const store = getDefaultStore()
let latest: CallsExportFilters | undefined

export const callsExportStatusAtom = atom<Status>('idle')

export async function exportCalls(filters: CallsExportFilters): Promise<void> {
  latest = filters
  store.set(callsExportStatusAtom, 'starting')
  const answer = await getApiFamilies().calls.startCallsExport(filters)
  if (!answer.ok)
    return fail(answer.status === 429 ? 'tooMany' : answer.status === 400 ? 'invalid' : 'notStarted')
  store.set(callsExportStatusAtom, 'pending')
  appToaster.create({
    id: PROGRESS_TOAST,
    type: 'loading',
    title: appI18n.t('calls.export.toastProcessingTitle'),
    description: appI18n.t('calls.export.toastProcessingDescription'),
    duration: Number.POSITIVE_INFINITY,
    closable: true,
  })
  await followJob(answer.data.job_id)
}

interface ShownRange {
  pbxId: number
  startDate: string | undefined
  endDate: string | undefined
}

/** Allows another export if the shown range is not the exported one. Must not be called during an export. */
export function resetExportIfRangeChanged({ pbxId, startDate, endDate }: ShownRange): void {
  const isShown =
    latest?.pbxIds.includes(pbxId) && latest.startDate === startDate && latest.endDate === endDate
  if (!isShown) store.set(callsExportStatusAtom, 'idle')
}

export function isExporting(status: Status): boolean {
  return ['starting', 'pending', 'processing'].includes(status)
}

async function followJob(jobId: string): Promise<void> {
  const startedAt = Date.now()
  let answeredAt = startedAt
  while (Date.now() - startedAt <= GIVEN_UP_AFTER_MS) {
    const wait = Date.now() - startedAt > LATER_MS ? LATER_WAIT_MS : FIRST_WAIT_MS
    await new Promise(resolve => setTimeout(resolve, wait))
    const answer = await getApiFamilies().calls.getCallsExportStatus(jobId)
    if (answer.status === 404) return fail('notFound')
    if (answer.ok) {
      answeredAt = Date.now()
      const { status } = answer.data
      if (status === 'completed') return finish(answer.data)
      if (status === 'failed') return fail()
      // Other statuses are unknown to this version of the client. The job may still complete.
      if (status === 'pending' || status === 'processing') store.set(callsExportStatusAtom, status)
    } else if (Date.now() - answeredAt > PATIENCE_MS) break
  }
  fail('unknownProgress')
}

async function finish({ download_url, file_name, row_count }: CallsExportJob): Promise<void> {
  const isSaved =
    download_url &&
    isAllowedExportUrl(download_url, deployment.exportFileDomains) &&
    (await downloadCallsExport(download_url, file_name?.split('/').at(-1) ?? ''))
  if (!isSaved) return fail()
  store.set(callsExportStatusAtom, 'completed')
  appToaster.dismiss(PROGRESS_TOAST)
  const isTruncated = (row_count ?? 0) >= MOST_ROWS
  showSuccessToast({
    message: appI18n.t(isTruncated ? 'calls.export.successTruncated' : 'calls.export.success'),
  })
}

function fail(error?: keyof typeof ERRORS): void {
  store.set(callsExportStatusAtom, 'failed')
  appToaster.dismiss(PROGRESS_TOAST)
  showErrorToast({
    message: appI18n.t('calls.export.error'),
    description: error && appI18n.t(ERRORS[error]),
  })
}
