// What the program and the process that launched it tell each other. The launcher plays the desktop around the
// program: it answers dialogs, opens links, starts the program again.
import { randomUUID } from 'node:crypto'
import { existsSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/** How a launcher wants the program to run; handed over in the environment. */
export interface LaunchSettings {
  chromium: string
  headless: boolean
  debugging: boolean
  /** The folder that holds the data folders of all programs, if not the user's own. */
  appData?: string
  /** The resources folder of an installed program; nothing for a run from source. */
  resources?: string
  /** The computer that the program finds itself on, if not this one. */
  machine?: Machine
  /** What the system speaks, if not American English. */
  language?: string
}

/** As Node and Electron name it. */
export interface Machine {
  platform: NodeJS.Platform
  arch: NodeJS.Architecture
  version: string
}

export const SETTINGS_VARIABLE = 'DESKTOP_STAND_IN'

export interface MessageBox {
  type: string
  title: string
  message: string
  detail: string
  buttons: string[]
  /** Which button closing the box stands for. */
  cancelId: number
}

export type FromProgram =
  | { kind: 'answer'; id: number; value?: unknown; error?: string }
  | { kind: 'ready' }
  | { kind: 'box'; id: string; box: MessageBox; answerFile?: string }
  | { kind: 'open'; url: string }
  | { kind: 'relaunch'; arguments: string[] }
  /** An installer goes on when the program has ended. */
  | { kind: 'installing' }

export type ToProgram =
  | { kind: 'call'; id: number; verb: string; values: unknown[] }
  | { kind: 'chosen'; id: string; button: number }

export function readSettings(): LaunchSettings {
  const text = process.env[SETTINGS_VARIABLE]
  if (!text) throw new Error('Start the program with desktop-stand-in/launch.ts')
  return JSON.parse(text)
}

export function tellLauncher(message: FromProgram): void {
  process.send?.(message)
}

const open = new Map<string, (button: number) => void>()

export function askByBox(box: MessageBox): Promise<number> {
  const id = randomUUID()
  return new Promise(resolve => {
    open.set(id, resolve)
    tellLauncher({ kind: 'box', id, box })
  })
}

export function settleBox(id: string, button: number): void {
  open.get(id)?.(button)
  open.delete(id)
}

/** Nothing else happens in the program until the answer is there, so it has to come through a file. */
export function askByBlockingBox(box: MessageBox): number {
  const id = randomUUID()
  const answerFile = join(tmpdir(), `answer-${id}`)
  tellLauncher({ kind: 'box', id, box, answerFile })
  const clock = new Int32Array(new SharedArrayBuffer(4))
  const launcher = process.ppid
  while (!existsSync(answerFile)) {
    // Without its launcher it would stand here for ever.
    if (process.ppid !== launcher) process.exit(1)
    Atomics.wait(clock, 0, 0, 10)
  }
  const button = Number(readFileSync(answerFile, 'utf8'))
  rmSync(answerFile)
  return button
}
