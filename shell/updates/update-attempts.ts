// Joins the records of installed updates to this run of the app.
import { app } from 'electron'
import type { UpdateQuitReason } from '../../bridge/updates'
import { describeRun } from '../crash-reports'
import { version } from '../installation'
import { machine } from '../machine'
import { installEnvironment } from './install-environment'
import { isDevelopment, obstacle } from './obstacle'
import { UpdateRecords } from './update-records'

let records: UpdateRecords | undefined

/** Not before the data folder is settled. The first call finds out what became of the last update. */
export function getRecords(): UpdateRecords {
  records ??= new UpdateRecords({
    dataFolder: app.getPath('userData'),
    version,
    isWindows: machine.platform === 'win32',
    onOutcome: ({ installerStatus, ...outcome }, isFirst) =>
      describeRun({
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

/** At the end of the app, or of the person's session. */
export function recordUpdateAttempt(reason?: UpdateQuitReason): void {
  if (reason) getRecords().setReason(reason)
  getRecords().write(installEnvironment, !obstacle && !isDevelopment)
}
