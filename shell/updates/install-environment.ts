// Finds out whether an installer needs administrator rights, and whether the user has them. Only on Windows.
import { execFile } from 'node:child_process'
import { rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { promisify } from 'node:util'
import { app } from 'electron'
import { logToMainPage } from '../log'
import { machine } from '../machine'
import type { InstallEnvironment } from './update-record-store'

const ADMINISTRATORS = 'S-1-5-32-544'

/**
 * Whether an installer needs administrator rights, and whether the user has them. Both are null until
 * `probeInstallEnvironment` has found out.
 */
export const userInstallRights: InstallEnvironment = { elevationRequired: null, userIsAdmin: null }

let isProbed = false

/**
 * Determines whether an installer needs administrator rights, and whether the user has them. Only the first call has an
 * effect. The results are recorded when the app quits.
 */
export async function probeInstallEnvironment(): Promise<void> {
  if (machine.platform !== 'win32' || isProbed) return
  isProbed = true
  const [elevationRequired, userIsAdmin] = await Promise.all([isElevationRequired(), isAdministrator()])
  Object.assign(userInstallRights, { elevationRequired, userIsAdmin })
  logToMainPage(`Install environment: ${JSON.stringify(userInstallRights)}`)
}

async function isElevationRequired(): Promise<boolean | null> {
  const file = join(dirname(app.getPath('exe')), `.vantri-write-probe-${process.pid}`)
  try {
    await writeFile(file, '')
    await rm(file)
    return false
  } catch (error) {
    return ['EPERM', 'EACCES'].includes(String(Object(error).code)) ? true : null
  }
}

async function isAdministrator(): Promise<boolean | null> {
  const program = join(process.env.SystemRoot || 'C:\\Windows', 'System32', 'whoami.exe')
  try {
    const options = { windowsHide: true, timeout: 5_000 }
    const { stdout } = await promisify(execFile)(program, ['/groups', '/fo', 'csv', '/nh'], options)
    return stdout.includes(ADMINISTRATORS)
  } catch {
    return null
  }
}
