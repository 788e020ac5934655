// Connects the records of update attempts to this run of the app.
import { app } from 'electron'
import { addReportContext } from '../crash-reports'
import { version } from '../installation'
import { machine } from '../machine'
import { userInstallRights } from './install-environment'
import { isUpdaterDevelopmentMode, updatesUnavailableReason } from './obstacle'
import { UpdateRecordStore } from './update-record-store'

let records: UpdateRecordStore | undefined

/** Call it only after the path of the data folder is set. The first call determines the result of the last update. */
export function getUpdateRecordStore(): UpdateRecordStore {
  records ??= new UpdateRecordStore({
    dataFolder: app.getPath('userData'),
    version,
    isWindows: machine.platform === 'win32',
    onOutcome: ({ installerStatus, ...outcome }, isFirst) =>
      addReportContext({
        tags: {
          update_status: outcome.status,
          update_first_launch: String(isFirst),
          ...(installerStatus && { update_installer_result: installerStatus }),
        },
        contexts: { last_install: outcome },
      }),
  })
  records.resolve()
  return records
}

/** Records the attempt to install a downloaded update: on Windows once its installer runs, on macOS at each quit. */
export function recordUpdateAttempt(): void {
  const isInstalled = machine.platform === 'win32' || (!updatesUnavailableReason && !isUpdaterDevelopmentMode)
  getUpdateRecordStore().write(userInstallRights, isInstalled)
}
