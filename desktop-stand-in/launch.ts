// Starts a program on the stand-in and plays the desktop around it.
import { type ChildProcess, spawn } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { existsSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join, resolve } from 'node:path'
import { createInterface } from 'node:readline/promises'
import { setTimeout as pause } from 'node:timers/promises'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { findChromium } from './chromium/executable'
import {
  type FromProgram,
  type LaunchSettings,
  type Machine,
  type MessageBox,
  SETTINGS_VARIABLE,
  type ToProgram,
} from './launcher-link'

export interface LaunchOptions {
  /** The program's entry file, in TypeScript or built. */
  entry: string
  args?: string[]
  env?: Record<string, string>
  /** The folder that holds the data folders of all programs; the user's own when nothing is given. */
  appData?: string
  /** Runs the program as installed, with this folder for its resources. */
  resources?: string
  /** Another computer than this one. */
  machine?: Machine
  /** What the system speaks, if not American English. */
  language?: string
}

/** What `installer.cjs` leaves in the resources folder at its end. */
const INSTALLER_NOTE = 'installer-has-ended'

interface ProgramEvents {
  /** The process is gone; another one may follow. */
  stopped: []
  told: [message: FromProgram]
  printed: [text: string]
}

/** A program in a process of its own, with the Chromium that belongs to it. */
export class Program extends EventEmitter<ProgramEvents> {
  /** The exit code, once the program and its Chromium are gone for good. */
  readonly ended: Promise<number | null>
  readonly #options: LaunchOptions
  readonly #settings: Pick<LaunchSettings, 'headless' | 'debugging'>
  #process: ChildProcess | undefined
  #isKilled = false

  constructor(options: LaunchOptions, settings: Pick<LaunchSettings, 'headless' | 'debugging'>) {
    super()
    this.#options = options
    this.#settings = settings
    const { entry, args = [], resources } = options
    this.ended = this.#run(resources ? args : [entry, ...args])
  }

  get pid(): number | undefined {
    return this.#process?.pid
  }

  /** False when there is nobody to hear it. */
  tell(message: ToProgram): boolean {
    return this.#process?.connected === true && this.#process.send(message)
  }

  answer({ id, answerFile }: Extract<FromProgram, { kind: 'box' }>, button: number): void {
    if (!answerFile) {
      this.tell({ kind: 'chosen', id, button })
      return
    }
    // The program takes the file as soon as it is there.
    writeFileSync(`${answerFile}.part`, String(button))
    renameSync(`${answerFile}.part`, answerFile)
  }

  kill(): void {
    this.#isKilled = true
    this.#process?.kill('SIGKILL')
  }

  /** An installed program knows where it lies. In a run from source the first argument is its path. */
  async #run(args: string[]): Promise<number | null> {
    const { env, appData, resources, machine, language } = this.#options
    const [entry = '', ...rest] = resources ? [this.#options.entry, ...args] : args
    if (!existsSync(entry)) {
      this.emit('printed', `Electron opened its own window: ${entry || 'nothing'} is no program\n`)
      return 1
    }
    const chromium = findChromium()
    if (!chromium) throw new Error('No Chromium on this machine')
    const settings: LaunchSettings = {
      chromium,
      ...this.#settings,
      ...(appData && { appData }),
      ...(resources && { resources }),
      ...(machine && { machine }),
      ...(language && { language }),
    }
    // Of an installer that came after an ordinary end.
    if (resources) rmSync(join(resources, INSTALLER_NOTE), { force: true })
    const loader = pathToFileURL(createRequire(import.meta.url).resolve('tsx')).href
    const runner = fileURLToPath(new URL('run.ts', import.meta.url))
    const child = spawn(process.execPath, ['--import', loader, runner, resolve(entry), ...rest], {
      env: { ...process.env, ...env, [SETTINGS_VARIABLE]: JSON.stringify(settings) },
      stdio: ['inherit', 'pipe', 'pipe', 'ipc'],
      serialization: 'advanced',
    })
    this.#process = child
    let next: string[] | undefined
    let isInstalling = false
    child.on('message', (message: FromProgram) => {
      if (message.kind === 'relaunch') {
        if (next) throw new Error('Electron would start the program once for each call of `relaunch`')
        next = message.arguments
      }
      if (message.kind === 'installing') isInstalling = true
      this.emit('told', message)
    })
    for (const stream of [child.stdout, child.stderr]) {
      stream?.setEncoding('utf8').on('data', (text: string) => this.emit('printed', text))
    }
    child.on('exit', () => this.emit('stopped'))
    // Chromium holds on to the output too, so it has ended as well by then.
    const code = await new Promise<number | null>(done => child.on('close', done))
    if (isInstalling && resources && (await this.#awaitInstaller(resources))) next ??= []
    return next && !this.#isKilled ? this.#run(next) : code
  }

  /** Whether it wants the program to be started again. */
  async #awaitInstaller(resources: string): Promise<boolean> {
    const note = join(resources, INSTALLER_NOTE)
    while (!existsSync(note)) {
      if (this.#isKilled) return false
      await pause(50)
    }
    const answer = readFileSync(note, 'utf8')
    rmSync(note)
    return answer === 'start'
  }
}

// --- by hand ----------------------------------------------------------------------------------------------

/** Runs a program for the person at this machine, until they quit it. */
async function runByHand(options: LaunchOptions): Promise<number | null> {
  const program = new Program(options, { headless: !hasScreen(), debugging: false })
  program.on('printed', text => process.stdout.write(text))
  program.on('told', async message => {
    if (message.kind === 'box') program.answer(message, await askInTerminal(message.box))
    if (message.kind === 'open') openForPerson(message.url)
  })
  return program.ended
}

function hasScreen(): boolean {
  return process.platform !== 'linux' || Boolean(process.env.DISPLAY ?? process.env.WAYLAND_DISPLAY)
}

async function askInTerminal({ title, message, detail, buttons, cancelId }: MessageBox): Promise<number> {
  console.log(`\n${[title, message, detail].filter(Boolean).join('\n')}`)
  if (!process.stdin.isTTY) return cancelId
  const choices = buttons.map((button, index) => `${index + 1} ${button}`).join(', ')
  const terminal = createInterface({ input: process.stdin, output: process.stdout })
  const answer = Number(await terminal.question(`${choices}: `)) - 1
  terminal.close()
  return buttons[answer] === undefined ? cancelId : answer
}

function openForPerson(url: string): void {
  const openers: Partial<Record<NodeJS.Platform, string[]>> = { darwin: ['open'], win32: ['explorer'] }
  const [opener = 'xdg-open', ...rest] = openers[process.platform] ?? []
  spawn(opener, [...rest, url], { stdio: 'ignore', detached: true })
    .on('error', () => console.log(`Open ${url}`))
    .unref()
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const [entry, ...args] = process.argv.slice(2)
  if (!entry) throw new Error('Which program? Give its entry file.')
  process.exitCode = (await runByHand({ entry, args })) ?? 1
}
