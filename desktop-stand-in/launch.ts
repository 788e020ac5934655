// Starts a program on the stand-in, and acts as the desktop around it.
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
  type LaunchSettings,
  type MessageBox,
  type MessageFromProgram,
  type MessageToProgram,
  SETTINGS_VARIABLE,
  type SimulatedPlatform,
} from './launcher-messages'

export interface LaunchOptions {
  /** The program's entry file, in TypeScript or built. */
  entry: string
  args?: string[]
  env?: Record<string, string>
  /** The folder that contains the data folders of all programs. Default: the one of the current user. */
  appData?: string
  /** Runs the program as an installed one, with this resources folder. */
  resources?: string
  /** Simulates another computer. */
  machine?: SimulatedPlatform
  /** The language of the system. Default: American English. */
  language?: string
}

/**
 * The file in the resources folder with the state of an installer: `running`, and then `start` or `stay`. An installer
 * that has ended with `start` wants the program to start again.
 */
const INSTALLER_STATE_FILE = 'installer-state'

interface ProgramEvents {
  /** The process has ended. Another one may follow. */
  stopped: []
  message: [message: MessageFromProgram]
  output: [text: string]
}

/** Runs a program in its own process, together with its Chromium. */
export class Program extends EventEmitter<ProgramEvents> {
  /** Resolves to the exit code once the program and its Chromium have ended and will not restart. */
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

  /** Sends a message to the program. Returns false if it isn't running. */
  sendMessage(message: MessageToProgram): boolean {
    return this.#process?.connected === true && this.#process.send(message)
  }

  /** Closes a message box of the program as if the user had clicked the button with this index. */
  closeMessageBox({ id, resultFile }: Extract<MessageFromProgram, { kind: 'box' }>, button: number): void {
    if (!resultFile) {
      this.sendMessage({ kind: 'button-clicked', id, button })
      return
    }
    // The program reads the file as soon as it exists, so it must be complete by then.
    writeFileSync(`${resultFile}.part`, String(button))
    renameSync(`${resultFile}.part`, resultFile)
  }

  kill(): void {
    this.#isKilled = true
    this.#process?.kill('SIGKILL')
  }

  /**
   * Runs the program until it ends without restarting. In a run from source, the first argument is the path of the
   * program.
   */
  async #run(args: string[]): Promise<number | null> {
    const { env, appData, resources, machine, language } = this.#options
    const [entry = '', ...rest] = resources ? [this.#options.entry, ...args] : args
    if (!existsSync(entry)) {
      this.emit('output', `Electron opened its own window: ${entry || 'nothing'} is no program\n`)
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
    // An earlier installer may have left this file.
    if (resources) rmSync(join(resources, INSTALLER_STATE_FILE), { force: true })
    const loader = pathToFileURL(createRequire(import.meta.url).resolve('tsx')).href
    const runner = fileURLToPath(new URL('run.ts', import.meta.url))
    const child = spawn(process.execPath, ['--import', loader, runner, resolve(entry), ...rest], {
      env: { ...process.env, ...env, [SETTINGS_VARIABLE]: JSON.stringify(settings) },
      stdio: ['inherit', 'pipe', 'pipe', 'ipc'],
      serialization: 'advanced',
    })
    this.#process = child
    let nextArguments: string[] | undefined
    child.on('message', (message: MessageFromProgram) => {
      if (message.kind === 'relaunch') {
        if (nextArguments)
          throw new Error('Electron would start the program once for each call of `relaunch`')
        nextArguments = message.arguments
      }
      this.emit('message', message)
    })
    for (const stream of [child.stdout, child.stderr]) {
      stream?.setEncoding('utf8').on('data', (text: string) => this.emit('output', text))
    }
    child.on('exit', () => this.emit('stopped'))
    // Chromium shares the output, so the stream closes only when both processes have ended.
    const code = await new Promise<number | null>(done => child.on('close', done))
    if (resources && (await this.#waitForInstaller(resources))) nextArguments ??= []
    return nextArguments && !this.#isKilled ? this.#run(nextArguments) : code
  }

  /** Waits until the installer has ended, if one is running. Resolves to whether the program should restart. */
  async #waitForInstaller(resources: string): Promise<boolean> {
    const file = join(resources, INSTALLER_STATE_FILE)
    const readState = () => (existsSync(file) ? readFileSync(file, 'utf8').trim() : undefined)
    while (readState() === 'running') {
      if (this.#isKilled) return false
      await pause(50)
    }
    return readState() === 'start'
  }
}

// --- manual start -----------------------------------------------------------------------------------------

/** Runs a program with visible windows until it quits. The user answers its message boxes in the terminal. */
async function runInteractively(options: LaunchOptions): Promise<number | null> {
  const program = new Program(options, { headless: !hasScreen(), debugging: false })
  program.on('output', text => process.stdout.write(text))
  program.on('message', async message => {
    if (message.kind === 'box') program.closeMessageBox(message, await promptInTerminal(message.box))
    if (message.kind === 'open') openWithSystem(message.url)
  })
  return program.ended
}

function hasScreen(): boolean {
  return process.platform !== 'linux' || Boolean(process.env.DISPLAY ?? process.env.WAYLAND_DISPLAY)
}

async function promptInTerminal({ title, message, detail, buttons, cancelId }: MessageBox): Promise<number> {
  console.log(`\n${[title, message, detail].filter(Boolean).join('\n')}`)
  if (!process.stdin.isTTY) return cancelId
  const options = buttons.map((button, index) => `${index + 1} ${button}`).join(', ')
  const terminal = createInterface({ input: process.stdin, output: process.stdout })
  const index = Number(await terminal.question(`${options}: `)) - 1
  terminal.close()
  return buttons[index] === undefined ? cancelId : index
}

function openWithSystem(url: string): void {
  const openers: Partial<Record<NodeJS.Platform, string[]>> = { darwin: ['open'], win32: ['explorer'] }
  const [opener = 'xdg-open', ...rest] = openers[process.platform] ?? []
  spawn(opener, [...rest, url], { stdio: 'ignore', detached: true })
    .on('error', () => console.log(`Open ${url}`))
    .unref()
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const [entry, ...args] = process.argv.slice(2)
  if (!entry) throw new Error('Which program? Give its entry file.')
  process.exitCode = (await runInteractively({ entry, args })) ?? 1
}
