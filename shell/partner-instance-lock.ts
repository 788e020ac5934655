// Ensures that only one instance of a partner's edition runs. A lock file contains its process id.
import { execFileSync } from 'node:child_process'
import { readFileSync, readlinkSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { basename } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { logToMainPage } from './log'

/** Longer than an instance needs to quit. */
const HOLDER_TIMEOUT_MS = 5_000

export class PartnerInstanceLock {
  readonly #file: string
  readonly #partner: string
  readonly #timeoutMs: number

  constructor(file: string, partner: string, timeoutMs = HOLDER_TIMEOUT_MS) {
    this.#file = file
    this.#partner = partner
    this.#timeoutMs = timeoutMs
  }

  /**
   * Resolves to false if another instance runs or the lock file can't be written. First waits a while for the other
   * instance, which may be quitting: otherwise no instance would run after a quick restart.
   */
  async acquire(): Promise<boolean> {
    const start = Date.now()
    let holder = this.#readHolderId()
    while (holder && isThisProgram(Number(holder))) {
      if (Date.now() - start >= this.#timeoutMs) {
        logToMainPage(
          `Another instance of ${this.#partner} app (PID: ${holder}) is already running. Quitting.`,
        )
        return false
      }
      await pause(100)
      holder = this.#readHolderId()
    }
    try {
      writeFileSync(`${this.#file}.tmp`, String(process.pid))
      renameSync(`${this.#file}.tmp`, this.#file)
      logToMainPage(
        `Partner app ${this.#partner} - ${holder ? 'acquired' : 'created'} lock (PID: ${process.pid})`,
      )
      return true
    } catch (error) {
      logToMainPage(`Error handling partner lock for ${this.#partner}: ${error}`)
      return false
    }
  }

  release(): void {
    try {
      rmSync(this.#file)
      logToMainPage(`Cleaned up lock file for ${this.#partner}`)
    } catch (error) {
      logToMainPage(`Lock file cleanup for ${this.#partner}: ${error}`)
    }
  }

  #readHolderId(): string {
    try {
      return readFileSync(this.#file, 'utf8').trim()
    } catch {
      return ''
    }
  }
}

/**
 * Returns whether the process id belongs to another instance of this program. After a crash, the system may assign the
 * id to any program.
 */
function isThisProgram(id: number): boolean {
  if (!Number.isSafeInteger(id) || id <= 0 || id === process.pid) return false
  try {
    process.kill(id, 0)
    return readProgramName(id) === basename(process.execPath)
  } catch {
    return false
  }
}

function readProgramName(id: number): string {
  const runCommand = (command: string, ...options: string[]) =>
    execFileSync(command, options, { encoding: 'utf8', windowsHide: true }).trim()
  switch (process.platform) {
    case 'linux':
      // Linux adds this suffix if an update has replaced the file of a running program.
      return basename(readlinkSync(`/proc/${id}/exe`).replace(/ \(deleted\)$/, ''))
    case 'win32':
      return /^"([^"]+)"/.exec(runCommand('tasklist', '/FI', `PID eq ${id}`, '/FO', 'CSV', '/NH'))?.[1] ?? ''
    default:
      return basename(runCommand('ps', '-p', String(id), '-o', 'comm='))
  }
}
