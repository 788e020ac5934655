// An update is installed while the app is closed. So a record of the attempt is left behind at the end, and the next
// start finds out what became of it.
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { InstallerStatus, LastInstallOutcome, UpdateQuitReason } from '../../bridge/updates'
import { log } from '../log'

/** What is known of the rights of whoever is signed in to this computer; null where it isn't. */
export interface InstallEnvironment {
  elevationRequired: boolean | null
  userIsAdmin: boolean | null
}

interface PendingUpdate {
  version: string
  /** How often it was tried already. */
  attempt: number
  installerDir: string | undefined
}

/** As it is kept for the version that runs. */
interface StoredOutcome extends LastInstallOutcome {
  attempt: number
  /** Also where that tells nothing. */
  installerStatus: InstallerStatus | null
}

interface Run {
  dataFolder: string
  version: string
  isWindows: boolean
  /** Hears of the outcome, and whether this is the first start with it. */
  onOutcome: (outcome: StoredOutcome, isFirst: boolean) => void
}

const MOST_ATTEMPTS = 3

export class UpdateRecords {
  readonly #run: Run
  readonly #record: string
  readonly #kept: string
  #pending: PendingUpdate | undefined
  #reason: UpdateQuitReason = 'quit'
  #outcome: LastInstallOutcome | null = null
  #isResolved = false

  constructor(run: Run) {
    this.#run = run
    this.#record = join(run.dataFolder, 'pending-update.json')
    this.#kept = join(run.dataFolder, 'last-install-outcome.json')
  }

  get pendingVersion(): string | undefined {
    return this.#pending?.version
  }

  /** It was downloaded, and the installer lies in that folder. */
  expect(version: string, installerDir: string): void {
    this.#pending = { version, installerDir, attempt: 0 }
  }

  forget(): void {
    this.#pending = undefined
  }

  /** Why the app is about to end. */
  setReason(reason: UpdateQuitReason): void {
    if (this.#reason !== 'session_end') this.#reason = reason
  }

  /** Leaves the record behind, if the update is going to be installed. */
  write(environment: InstallEnvironment, isInstalledAtQuit: boolean): void {
    const isAskedFor = this.#reason === 'restart_to_update' || this.#reason === 'channel_switch'
    if (!this.#pending || !(isAskedFor || isInstalledAtQuit)) return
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
      writeFileSync(this.#record, JSON.stringify(record))
      log(`Recorded update install attempt for ${version}`)
    } catch (error) {
      log(`Failed to record update install attempt: ${error}`)
    }
  }

  /** Finds out what became of the last attempt, once in each run. One that failed is tried again. */
  resolve(): void {
    if (this.#isResolved) return
    this.#isResolved = true
    try {
      const record = this.#takeRecord()
      if (record) this.#judge(record)
      else this.#recall()
    } catch (error) {
      log(`Failed to resolve the update outcome: ${error}`)
    }
  }

  /** Tells it once. Later failures of the same version say nothing new. */
  takeOutcome(): LastInstallOutcome | null {
    this.resolve()
    const outcome = this.#outcome
    this.#outcome = null
    return outcome
  }

  #takeRecord(): Record<string, unknown> | undefined {
    if (!existsSync(this.#record)) return undefined
    try {
      const record = Object(JSON.parse(readFileSync(this.#record, 'utf8')))
      return typeof record.toVersion === 'string' && typeof record.fromVersion === 'string'
        ? record
        : undefined
    } catch (error) {
      log(`Failed to read pending update record: ${error}`)
      return undefined
    } finally {
      rmSync(this.#record, { force: true })
    }
  }

  #judge(record: Record<string, unknown>): void {
    const { version: runningVersion, isWindows, onOutcome } = this.#run
    const toVersion = String(record.toVersion)
    const attempt = typeof record.attempt === 'number' ? record.attempt : 1
    const installerDir = typeof record.installerDir === 'string' ? record.installerDir : undefined
    const installerStatus = isWindows ? readInstallerStatus(installerDir) : null
    const tellsNothing = installerStatus === 'not_recorded' || installerStatus === 'unreadable'
    const outcome: LastInstallOutcome = {
      status: runningVersion === toVersion ? 'applied' : 'not_applied',
      fromVersion: String(record.fromVersion),
      toVersion,
      runningVersion,
      attemptedAt: String(record.attemptedAt ?? ''),
      quitReason: isQuitReason(record.quitReason) ? record.quitReason : null,
      elevationRequired: readFlag(record.elevationRequired),
      userIsAdmin: readFlag(record.userIsAdmin),
      installerResult: tellsNothing ? null : installerStatus,
    }
    const stored = { ...outcome, attempt, installerStatus }
    try {
      writeFileSync(this.#kept, JSON.stringify(stored))
    } catch (error) {
      log(`Failed to save the last install outcome: ${error}`)
    }
    onOutcome(stored, true)
    const hasFailed = outcome.status === 'not_applied'
    if (!hasFailed || attempt === 1) this.#outcome = outcome
    if (hasFailed && attempt < MOST_ATTEMPTS) this.#pending = { version: toVersion, attempt, installerDir }
    log(
      `Update outcome: ${outcome.status} attempt ${attempt} (attempted ${toVersion}, running ${runningVersion}, installer ${outcome.installerResult})`,
    )
  }

  /** The outcome stays known as long as the same version runs. */
  #recall(): void {
    if (!existsSync(this.#kept)) return
    const outcome = JSON.parse(readFileSync(this.#kept, 'utf8'))
    if (outcome.runningVersion === this.#run.version) this.#run.onOutcome(outcome, false)
    else rmSync(this.#kept)
  }
}

/** What the installer has left beside itself. A later start never reads it again. */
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
    log(`Failed to read the installer status: ${error}`)
    return 'unreadable'
  }
}

function isQuitReason(value: unknown): value is UpdateQuitReason {
  return ['quit', 'restart_to_update', 'channel_switch', 'session_end'].includes(String(value))
}

const readFlag = (value: unknown) => (typeof value === 'boolean' ? value : null)
