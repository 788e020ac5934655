// Finds the installed Chromium.
import { spawnSync } from 'node:child_process'
import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

const PROGRAMS = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
const MAC_PATHS = [
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
]
const WINDOWS_PROGRAMS = ['Google/Chrome/Application/chrome.exe', 'Microsoft/Edge/Application/msedge.exe']
/** Environment variables with the folders of programs. Chrome is in the last one if no administrator installed it. */
const WINDOWS_FOLDERS = ['ProgramFiles', 'ProgramFiles(x86)', 'LOCALAPPDATA']

export function findChromium(): string | undefined {
  const paths = [process.env.CHROMIUM_PATH ?? '', ...listPaths(PROGRAMS), ...MAC_PATHS, ...listWindowsPaths()]
  return paths.find(isProgram)
}

/** Older headless builds, such as 150, crash when a link is opened in a new tab. */
const OLDEST_HEADLESS_SHELL = 156

/**
 * Returns the path of Chromium's headless build, or `undefined` if it is missing or too old, or if `CHROMIUM_PATH`
 * selects a browser.
 */
export function findHeadlessShell(): string | undefined {
  if (process.env.CHROMIUM_PATH) return undefined
  const path = listPaths(['chromium-headless-shell']).find(isProgram)
  return path && readMajorVersion(path) >= OLDEST_HEADLESS_SHELL ? path : undefined
}

function readMajorVersion(path: string): number {
  const { stdout } = spawnSync(path, ['--version'], { encoding: 'utf8' })
  return Number(/ (\d+)\./.exec(stdout)?.[1] ?? 0)
}

function listPaths(programs: string[]): string[] {
  const folders = (process.env.PATH ?? '').split(delimiter)
  return folders.flatMap(folder => programs.map(name => join(folder, name)))
}

function listWindowsPaths(): string[] {
  const folders = WINDOWS_FOLDERS.flatMap(name => process.env[name] ?? [])
  return WINDOWS_PROGRAMS.flatMap(program => folders.map(folder => join(folder, program)))
}

function isProgram(path: string): boolean {
  if (!path) return false
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}
