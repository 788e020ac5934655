// An update is installed while the app is closed. So the app records the attempt when it quits, and determines the
// result at the next start.
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { InstallerStatus, LastInstallOutcome, UpdateQuitReason } from '../../bridge/updates'
import { logToMainPage } from '../log'

/** Whether an installer needs administrator rights, and whether the user has them. Unknown values are null. */
export interface InstallEnvironment {
  elevationRequired: boolean | null
  userIsAdmin: boolean | null
}

interface PendingUpdate {
  version: string
  /** The number of earlier attempts. */
  attempt: number
  installerDir: string | undefined
}

/** The result as it is stored while the same version runs. */
interface StoredOutcome extends LastInstallOutcome {
  attempt: number
  /** More detailed than `installerResult`, which is null if the installer has recorded nothing readable. */
  installerStatus: InstallerStatus | null
}

interface RunDetails {
  dataFolder: string
  version: string
  isWindows: boolean
  /**
   * Called with the result of the last update at each start of this version. `isFirst` is true at the first start after
   * the update.
   */
  onOutcome: (outcome: StoredOutcome, isFirst: boolean) => void
}

const MAX_ATTEMPTS = 3

export class UpdateRecordStore {
  readonly #run: RunDetails
  readonly #recordFile: string
  readonly #outcomeFile: string
  #pending: PendingUpdate | undefined
  #reason: UpdateQuitReason = 'quit'
  #outcome: LastInstallOutcome | null = null
  #isResolved = false

  constructor(run: RunDetails) {
    this.#run = run
    this.#recordFile = join(run.dataFolder, 'pending-update.json')
    this.#outcomeFile = join(run.dataFolder, 'last-install-outcome.json')
  }

  get pendingVersion(): string | undefined {
    return this.#pending?.version
  }

  /** Sets the downloaded update that `write` will record. Its installer is in `installerDir`. */
  setPendingUpdate(version: string, installerDir: string): void {
    this.#pending = { version, installerDir, attempt: 0 }
  }

  clearPendingUpdate(): void {
    this.#pending = undefined
  }

  /** Sets the reason why the app is quitting. */
  setReason(reason: UpdateQuitReason): void {
    this.#reason = reason
  }

  /** Writes the record, if the update is going to be installed. */
  write(environment: InstallEnvironment, isInstalledAtQuit: boolean): void {
    const isRequestedByUser = this.#reason === 'restart_to_update' || this.#reason === 'channel_switch'
    if (!this.#pending || !(isRequestedByUser || isInstalledAtQuit)) return
    const { version, attempt, installerDir } = this.#pending
    const record = {
      toVersion: version,
      fromVersion: this.#run.version,
      attemptedAt: new Date().toISOString(),
      attempt: attempt + 1,
      quitReason: this.#reason,
      ...environment,
      installerDir,
    }
    try {
      mkdirSync(this.#run.dataFolder, { recursive: true })
      writeFileSync(this.#recordFile, JSON.stringify(record))
      logToMainPage(`Recorded update install attempt for ${version}`)
    } catch (error) {
      logToMainPage(`Failed to record update install attempt: ${error}`)
    }
  }

  /**
   * Determines the result of the last attempt, once after each start. A failed update is tried again, up to three times
   * in total.
   */
  resolve(): void {
    if (this.#isResolved) return
    this.#isResolved = true
    try {
      const record = this.#consumeRecord()
      if (record) this.#determineOutcome(record)
      else this.#reportStoredOutcome()
    } catch (error) {
      logToMainPage(`Failed to resolve the update outcome: ${error}`)
    }
  }

  /** Returns the result once. Repeated failures of the same update are not returned. */
  consumeOutcome(): LastInstallOutcome | null {
    this.resolve()
    const outcome = this.#outcome
    this.#outcome = null
    return outcome
  }

  #consumeRecord(): Record<string, unknown> | undefined {
    if (!existsSync(this.#recordFile)) return undefined
    try {
      const record = Object(JSON.parse(readFileSync(this.#recordFile, 'utf8')))
      return typeof record.toVersion === 'string' && typeof record.fromVersion === 'string'
        ? record
        : undefined
    } catch (error) {
      logToMainPage(`Failed to read pending update record: ${error}`)
      return undefined
    } finally {
      rmSync(this.#recordFile, { force: true })
    }
  }

  #determineOutcome(record: Record<string, unknown>): void {
    const { version: runningVersion, isWindows, onOutcome } = this.#run
    const toVersion = String(record.toVersion)
    const attempt = typeof record.attempt === 'number' ? record.attempt : 1
    const installerDir = typeof record.installerDir === 'string' ? record.installerDir : undefined
    const installerStatus = isWindows ? readInstallerStatus(installerDir) : null
    const isInconclusive = installerStatus === 'not_recorded' || installerStatus === 'unreadable'
    const outcome: LastInstallOutcome = {
      status: runningVersion === toVersion ? 'applied' : 'not_applied',
      fromVersion: String(record.fromVersion),
      toVersion,
      runningVersion,
      attemptedAt: String(record.attemptedAt ?? ''),
      quitReason: isQuitReason(record.quitReason) ? record.quitReason : null,
      elevationRequired: readFlag(record.elevationRequired),
      userIsAdmin: readFlag(record.userIsAdmin),
      installerResult: isInconclusive ? null : installerStatus,
    }
    const stored = { ...outcome, attempt, installerStatus }
    try {
      writeFileSync(this.#outcomeFile, JSON.stringify(stored))
    } catch (error) {
      logToMainPage(`Failed to save the last install outcome: ${error}`)
    }
    onOutcome(stored, true)
    const hasFailed = outcome.status === 'not_applied'
    if (!hasFailed || attempt === 1) this.#outcome = outcome
    if (hasFailed && attempt < MAX_ATTEMPTS) this.#pending = { version: toVersion, attempt, installerDir }
    logToMainPage(
      `Update outcome: ${outcome.status} attempt ${attempt} (attempted ${toVersion}, running ${runningVersion}, installer ${outcome.installerResult})`,
    )
  }

  /** Reports the stored result again while the same version runs, and deletes it after that. */
  #reportStoredOutcome(): void {
    if (!existsSync(this.#outcomeFile)) return
    const outcome = JSON.parse(readFileSync(this.#outcomeFile, 'utf8'))
    if (outcome.runningVersion === this.#run.version) this.#run.onOutcome(outcome, false)
    else rmSync(this.#outcomeFile)
  }
}

/** Reads and deletes the status file that the installer has written next to itself. */
function readInstallerStatus(folder: string | undefined): InstallerStatus {
  if (!folder) return 'not_recorded'
  const file = join(folder, 'install-status.txt')
  if (!existsSync(file)) return 'not_started'
  try {
    const text = readFileSync(file, 'utf8')
    rmSync(file)
    if (text.includes('installed')) return 'installed'
    return text.includes('started') ? 'started' : 'unreadable'
  } catch (error) {
    logToMainPage(`Failed to read the installer status: ${error}`)
    return 'unreadable'
  }
}

function isQuitReason(value: unknown): value is UpdateQuitReason {
  return ['quit', 'restart_to_update', 'channel_switch'].includes(String(value))
}

const readFlag = (value: unknown) => (typeof value === 'boolean' ? value : null)
