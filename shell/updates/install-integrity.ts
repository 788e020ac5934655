// Checks at each start whether the installed files outside the app's archive are complete. Security software sometimes
// deletes some, which causes errors much later.
import { join } from 'node:path'
import { app } from 'electron'
import { reportWarning } from '../crash-reports'
import { version } from '../installation'
import {
  compareInstalledFiles,
  type InstalledFilesComparison,
  reportDifferencesOnceADay,
} from './compare-installed-files'

const MAX_REPORTED_PATHS = 20

/** Checks the installed files, and reports a problem. Does nothing in a run from source. */
export async function reportIncompleteInstallation(): Promise<void> {
  if (!app.isPackaged) return
  try {
    const result = await compareInstalledFiles(process.resourcesPath)
    console.log(`Installed files: ${result.status}`)
    const file = join(app.getPath('userData'), 'install-integrity-report.json')
    await reportDifferencesOnceADay(result, { file, version, now: Date.now(), report: reportResult })
  } catch (error) {
    console.log(`Install integrity check failed: ${error}`)
  }
}

function reportResult(result: InstalledFilesComparison): void {
  if (result.status === 'complete') return
  const { status, unreadable = [] } = result
  const text =
    status === 'incomplete' ? 'Install is missing unpacked files' : 'Install integrity could not be verified'
  const details =
    status === 'incomplete'
      ? {
          file_count: result.fileCount,
          missing_count: result.missing.length,
          resized_count: result.resized.length,
          missing: result.missing.slice(0, MAX_REPORTED_PATHS),
          resized: result.resized.slice(0, MAX_REPORTED_PATHS),
        }
      : { reason: result.reason }
  reportWarning(text, {
    tags: { source: 'install-integrity', install_integrity: status },
    fingerprint: ['install-integrity', status],
    extra: {
      ...details,
      ...(unreadable.length > 0 && {
        unreadable_count: unreadable.length,
        unreadable: unreadable.slice(0, MAX_REPORTED_PATHS),
      }),
    },
  })
}
