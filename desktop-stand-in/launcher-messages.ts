// The messages between the program and its launcher. The launcher acts as the desktop: it shows dialogs, opens links
// and restarts the program.
import { randomUUID } from 'node:crypto'
import { existsSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/** The settings with which the launcher runs the program. They are passed in the environment. */
export interface LaunchSettings {
  chromium: string
  headless: boolean
  debugging: boolean
  /** The folder that contains the data folders of all programs. Default: the one of the current user. */
  appData?: string
  /** The resources folder of an installed program; missing in a run from source. */
  resources?: string
  /** Simulates another computer. */
  machine?: SimulatedPlatform
  /** The language of the system. Default: American English. */
  language?: string
}

/** The values of `process.platform`, `process.arch` and `process.getSystemVersion()` on the simulated computer. */
export interface SimulatedPlatform {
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
  /** The index of the button that counts as clicked when the user closes the box. */
  cancelId: number
}

export type MessageFromProgram =
  | { kind: 'result'; id: number; value?: unknown; error?: string }
  | { kind: 'ready' }
  | { kind: 'box'; id: string; box: MessageBox; resultFile?: string }
  | { kind: 'open'; url: string }
  | { kind: 'relaunch'; arguments: string[] }

export type MessageToProgram =
  | { kind: 'call'; id: number; name: string; values: unknown[] }
  | { kind: 'button-clicked'; id: string; button: number }

export function readLaunchSettings(): LaunchSettings {
  const text = process.env[SETTINGS_VARIABLE]
  if (!text) throw new Error('Start the program with desktop-stand-in/launch.ts')
  return JSON.parse(text)
}

export function sendToLauncher(message: MessageFromProgram): void {
  process.send?.(message)
}

const openBoxes = new Map<string, (button: number) => void>()

export function showMessageBox(box: MessageBox): Promise<number> {
  const id = randomUUID()
  return new Promise(resolve => {
    openBoxes.set(id, resolve)
    sendToLauncher({ kind: 'box', id, box })
  })
}

export function resolveMessageBox(id: string, button: number): void {
  openBoxes.get(id)?.(button)
  openBoxes.delete(id)
}

/**
 * Shows a message box and blocks the program until it is answered. A blocked process receives no messages, so the
 * answer is passed in a file.
 */
export function showBlockingMessageBox(box: MessageBox): number {
  const id = randomUUID()
  const resultFile = join(tmpdir(), `answer-${id}`)
  sendToLauncher({ kind: 'box', id, box, resultFile })
  const waitBuffer = new Int32Array(new SharedArrayBuffer(4))
  const launcher = process.ppid
  while (!existsSync(resultFile)) {
    // The launcher has ended, so there will never be an answer.
    if (process.ppid !== launcher) process.exit(1)
    Atomics.wait(waitBuffer, 0, 0, 10)
  }
  const button = Number(readFileSync(resultFile, 'utf8'))
  rmSync(resultFile)
  return button
}
