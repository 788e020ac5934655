// Finds the installed Chromium.
import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

const PROGRAMS = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']
const OTHER_PATHS = [
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
]

export function findChromium(): string | undefined {
  return [process.env.CHROMIUM_PATH ?? '', ...listPaths(PROGRAMS), ...OTHER_PATHS].find(isProgram)
}

/**
 * Returns the path of Chromium's headless build, or `undefined` if it isn't installed or `CHROMIUM_PATH` selects a
 * browser.
 */
export function findHeadlessShell(): string | undefined {
  return process.env.CHROMIUM_PATH ? undefined : listPaths(['chromium-headless-shell']).find(isProgram)
}

function listPaths(programs: string[]): string[] {
  const folders = (process.env.PATH ?? '').split(delimiter)
  return folders.flatMap(folder => programs.map(name => join(folder, name)))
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
