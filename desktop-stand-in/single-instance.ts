// Ensures that only one instance of a program runs for each data folder. A later instance writes its command line to
// the folder and quits.
import {
  existsSync,
  type FSWatcher,
  linkSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  watch,
  writeFileSync,
} from 'node:fs'
import { join } from 'node:path'

interface Launch {
  commandLine: string[]
  workingFolder: string
  additionalData: unknown
}

/**
 * How long a later instance waits for the running one, which can't respond while it shows a synchronous message box.
 */
const HOLDER_TIMEOUT_MS = 20_000

export class SingleInstance {
  readonly #folder: string
  readonly #lockFile: string
  #watcher: FSWatcher | undefined

  constructor(dataFolder: string) {
    this.#folder = join(dataFolder, 'SingleInstance')
    this.#lockFile = join(this.#folder, 'holder')
  }

  get isHeld(): boolean {
    return this.#watcher !== undefined
  }

  /** Acquires the lock. If another instance holds it, passes this launch to that instance and returns false. */
  acquire(launch: Launch, onLaunch: (launch: Launch) => void): boolean {
    if (this.isHeld) return true
    mkdirSync(this.#folder, { recursive: true })
    const ownId = `${process.pid} ${readStartTime(process.pid)}`
    while (!this.#createLock(ownId)) {
      if (!this.#isHolderRunning()) rmSync(this.#lockFile, { force: true })
      else if (this.#passLaunch(launch)) return false
    }
    this.#readLaunches(onLaunch)
    this.#watcher = watch(this.#folder, () => this.#readLaunches(onLaunch)).unref()
    return true
  }

  release(): void {
    if (!this.isHeld) return
    this.#watcher?.close()
    this.#watcher = undefined
    rmSync(this.#lockFile, { force: true })
  }

  #createLock(ownId: string): boolean {
    // The file is linked only when it is complete, so that no other instance reads an empty one.
    const draft = `${this.#lockFile}-${process.pid}`
    writeFileSync(draft, ownId)
    try {
      linkSync(draft, this.#lockFile)
      return true
    } catch (error) {
      if (existsSync(this.#lockFile)) return false
      throw error
    } finally {
      rmSync(draft)
    }
  }

  #readHolder(): string[] {
    try {
      return readFileSync(this.#lockFile, 'utf8').split(' ')
    } catch {
      return []
    }
  }

  #isHolderRunning(): boolean {
    const [pid, startTime] = this.#readHolder()
    return startTime !== undefined && readStartTime(Number(pid)) === startTime
  }

  /** Returns false if the running instance has ended without reading the launch. */
  #passLaunch(launch: Launch): boolean {
    const draft = join(this.#folder, `${process.pid}-${Date.now()}`)
    const file = `${draft}.launch`
    writeFileSync(draft, JSON.stringify(launch))
    renameSync(draft, file)
    const waitBuffer = new Int32Array(new SharedArrayBuffer(4))
    for (const start = Date.now(); existsSync(file); Atomics.wait(waitBuffer, 0, 0, 10)) {
      if (this.#isHolderRunning() && Date.now() - start < HOLDER_TIMEOUT_MS) continue
      rmSync(file, { force: true })
      return this.#isHolderRunning()
    }
    return true
  }

  #readLaunches(onLaunch: (launch: Launch) => void): void {
    for (const name of readdirSync(this.#folder).filter(name => name.endsWith('.launch'))) {
      const file = join(this.#folder, name)
      const launch: Launch = JSON.parse(readFileSync(file, 'utf8'))
      rmSync(file)
      onLaunch(launch)
    }
  }
}

/** Returns a value that distinguishes a process from later ones with the same id, or `undefined` if it doesn't run. */
function readStartTime(pid: number): string | undefined {
  try {
    if (process.platform !== 'linux') return process.kill(pid, 0) ? 'running' : undefined
    const [, fields = ''] = readFileSync(`/proc/${pid}/stat`, 'utf8').split(') ')
    return fields.startsWith('Z') ? undefined : fields.split(' ')[19]
  } catch {
    return undefined
  }
}
