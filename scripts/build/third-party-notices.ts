// The licenses of the libraries that the app contains.
import { readdirSync, readFileSync } from 'node:fs'
import { resolve } from 'node:path'

interface LockedPackage {
  dev?: boolean
  version?: string
  license?: string
}

const LICENSE_FILE = /^(licen[cs]e|notice|copying)/i

/** Returns the notices of all packages that are installed for the app itself. Equal texts appear once. */
export function collectNotices(root: string): string {
  const lock: { packages: Record<string, LockedPackage> } = JSON.parse(
    readFileSync(resolve(root, 'package-lock.json'), 'utf8'),
  )
  const namesByText = new Map<string, string[]>()
  for (const [folder, { dev, version, license }] of Object.entries(lock.packages)) {
    if (!folder || dev) continue
    const name = `${folder.slice(folder.lastIndexOf('node_modules/') + 'node_modules/'.length)} ${version}`
    const text = readLicenses(resolve(root, folder)) ?? `Licence: ${license ?? 'unknown'}`
    namesByText.set(text, [...(namesByText.get(text) ?? []), name])
  }
  return [...namesByText]
    .map(([text, names]) => `${names.join('\n')}\n\n${text}\n`)
    .join(`\n${'-'.repeat(80)}\n\n`)
}

/** Returns undefined for packages for other systems, which are in the lock file but not installed. */
function readLicenses(folder: string): string | undefined {
  let files: string[]
  try {
    files = readdirSync(folder, { withFileTypes: true }).flatMap(entry =>
      entry.isFile() && LICENSE_FILE.test(entry.name) ? [entry.name] : [],
    )
  } catch {
    return undefined
  }
  const texts = files.sort().map(file => readFileSync(resolve(folder, file), 'utf8').trim())
  return texts.join('\n\n') || undefined
}
