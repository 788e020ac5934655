// An installer of the desktop app, as the small installer program of the desktop stand-in reads it: what it does in
// one line, and then nothing, to be as long as a download.

export interface InstallerFacts {
  version: string
  /** The release channel that the build is made for. */
  channel: string
  /** Who has signed it. */
  publisher: string
  /** It ends before it has installed anything. */
  stops: boolean
}

export const PUBLISHER = 'Vantri'

const LENGTH = 400_000

export function drawInstaller(facts: InstallerFacts): Buffer {
  const installer = Buffer.alloc(LENGTH, ' ')
  installer.write(`${JSON.stringify(facts)}\n`)
  return installer
}
