// Writes the file that tells which version a release channel has. The app only switches to a channel with this file.
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

export function writeVersionFile(packages: string, channel: string, version: string): void {
  const folder = join(packages, 'version')
  mkdirSync(folder, { recursive: true })
  writeFileSync(join(folder, `${channel}.json`), JSON.stringify({ version }))
}
