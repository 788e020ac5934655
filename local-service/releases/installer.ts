// Creates an installer of the desktop app for the installer program of the desktop stand-in. Its first line says what
// to install. The rest only gives it the size of a download.

export interface InstallerInfo {
  version: string
  /** The release channel for which the app was built. */
  channel: string
  /** The publisher that has signed it. */
  publisher: string
  /** Whether the installer stops before it installs anything. */
  stops: boolean
}

export const PUBLISHER = 'Vantri'

const LENGTH = 400_000

export function createInstaller(info: InstallerInfo): Buffer {
  const installer = Buffer.alloc(LENGTH, ' ')
  installer.write(`${JSON.stringify(info)}\n`)
  return installer
}
