// Keeps a partner's edition to one instance: a file holds the process id of the one that runs.
import { execFileSync } from 'node:child_process'
import { readFileSync, readlinkSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { basename } from 'node:path'
import { log } from './log'

export class PartnerLock {
  readonly #file: string
  readonly #partner: string

  constructor(file: string, partner: string) {
    this.#file = file
    this.#partner = partner
  }

  /** False when another instance runs, or when nobody could tell the next one that this one does. */
  take(): boolean {
    const holder = this.#readHolder()
    if (holder && isThisProgram(Number(holder))) {
      log(`Another instance of ${this.#partner} app (PID: ${holder}) is already running. Quitting.`)
      return false
    }
    try {
      writeFileSync(`${this.#file}.tmp`, String(process.pid))
      renameSync(`${this.#file}.tmp`, this.#file)
      log(`Partner app ${this.#partner} - ${holder ? 'acquired' : 'created'} lock (PID: ${process.pid})`)
      return true
    } catch (error) {
      log(`Error handling partner lock for ${this.#partner}: ${error}`)
      return false
    }
  }

  release(): void {
    try {
      rmSync(this.#file)
      log(`Cleaned up lock file for ${this.#partner}`)
    } catch (error) {
      log(`Lock file cleanup for ${this.#partner}: ${error}`)
    }
  }

  #readHolder(): string {
    try {
      return readFileSync(this.#file, 'utf8').trim()
    } catch {
      return ''
    }
  }
}

/** After a crash the system may have given the id to any other program. */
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
  const ask = (command: string, ...options: string[]) =>
    execFileSync(command, options, { encoding: 'utf8', windowsHide: true }).trim()
  switch (process.platform) {
    case 'linux':
      // An update may have replaced the file of a program that still runs.
      return basename(readlinkSync(`/proc/${id}/exe`).replace(/ \(deleted\)$/, ''))
    case 'win32':
      return /^"([^"]+)"/.exec(ask('tasklist', '/FI', `PID eq ${id}`, '/FO', 'CSV', '/NH'))?.[1] ?? ''
    default:
      return basename(ask('ps', '-p', String(id), '-o', 'comm='))
  }
}
