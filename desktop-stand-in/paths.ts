// The folders of the operating system and of the program, for `app.getPath`.
import { existsSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { isAbsolute, join } from 'node:path'
import { settings } from './program'

/**
 * Paths set by the program. They take precedence over the computed ones, also where other paths
 * are derived from them.
 */
const customPaths = new Map<string, string>()

export function getPath(name: string, programName: string): string {
  const path = customPaths.get(name) ?? findPath(name, programName)
  if (!path) throw new Error(`Failed to get '${name}' path`)
  return path
}

export function setPath(name: string, path: string): void {
  if (!isAbsolute(path)) throw new Error('Path must be absolute')
  if (!existsSync(path)) throw new Error(`Failed to set path: ${path} doesn't exist`)
  customPaths.set(name, path)
}

function findPath(name: string, programName: string): string | undefined {
  // Uses `getPath`, so that a changed `userData` also moves the folders below it: with `/data`
  // set, `logs` becomes `/data/logs`. It must remain a function, because computing it for every
  // name would recurse endlessly through `appData`.
  const userData = () => getPath('userData', programName)
  switch (name) {
    case 'home':
      return homedir()
    case 'appData':
      return findAppData()
    case 'userData':
      return join(getPath('appData', programName), programName)
    case 'sessionData':
      return userData()
    case 'logs':
      return join(userData(), 'logs')
    case 'crashDumps':
      return join(userData(), 'Crashpad')
    case 'temp':
      return tmpdir()
    case 'exe':
      return process.execPath
    case 'desktop':
    case 'documents':
    case 'downloads':
    case 'music':
    case 'pictures':
    case 'videos':
      // The name only needs a capital: `downloads` becomes `Downloads`, in the data folder from
      // the settings if there is one, else in the home folder.
      return join(settings.appData ?? homedir(), `${name[0]?.toUpperCase()}${name.slice(1)}`)
    default:
      return undefined
  }
}

/**
 * A folder from the settings wins on every platform. Otherwise the variables of the system come
 * before the usual folder below the home folder.
 */
function findAppData(): string {
  if (settings.appData) return settings.appData
  if (process.platform === 'darwin') return join(homedir(), 'Library/Application Support')
  if (process.platform === 'win32') return process.env.APPDATA ?? join(homedir(), 'AppData/Roaming')
  return process.env.XDG_CONFIG_HOME ?? join(homedir(), '.config')
}
