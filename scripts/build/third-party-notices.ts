// The licenses of the libraries that the app contains.
import { readdirSync, readFileSync } from 'node:fs'
import { resolve } from 'node:path'

interface LockedPackage {
  dev?: boolean
  version?: string
  license?: string
  dependencies?: Record<string, string>
  peerDependenciesMeta?: Record<string, object>
}

const LICENSE_FILE = /^(licen[cs]e|notice|copying)/i

/** Returns the notices of all packages that the app can contain. Equal texts appear once. */
export function collectNotices(root: string): string {
  const { packages }: { packages: Record<string, LockedPackage> } = JSON.parse(
    readFileSync(resolve(root, 'package-lock.json'), 'utf8'),
  )
  const namesByText = new Map<string, string[]>()
  for (const folder of listAppFolders(packages)) {
    const { version, license } = packages[folder] ?? {}
    const name = `${folder.slice(folder.lastIndexOf('node_modules/') + 'node_modules/'.length)} ${version}`
    const text = readLicenses(resolve(root, folder)) ?? `Licence: ${license ?? 'unknown'}`
    namesByText.set(text, [...(namesByText.get(text) ?? []), name])
  }
  return [...namesByText]
    .map(([text, names]) => `${names.join('\n')}\n\n${text}\n`)
    .join(`\n${'-'.repeat(80)}\n\n`)
}

/**
 * Returns the folders of the packages for the app itself. Some of them load others if these are installed. The lock file
 * marks such packages as `dev` if only a tool depends on them, but the build still adds them to the app.
 */
function listAppFolders(packages: Record<string, LockedPackage>): Set<string> {
  const folders = new Set(Object.keys(packages).filter(folder => folder && !packages[folder]?.dev))
  // The loop also visits the folders that it adds.
  for (const folder of folders) {
    const { dependencies, peerDependenciesMeta } = packages[folder] ?? {}
    for (const name of Object.keys({ ...dependencies, ...peerDependenciesMeta })) {
      const found = findPackageFolder(packages, folder, name)
      if (found) folders.add(found)
    }
  }
  return folders
}

/** Returns the package that `name` means in a folder: the nearest one, as Node.js searches for it. */
function findPackageFolder(
  packages: Record<string, LockedPackage>,
  folder: string,
  name: string,
): string | undefined {
  for (let parent = `${folder}/`; ; parent = parent.slice(0, parent.lastIndexOf('node_modules/'))) {
    const candidate = `${parent}node_modules/${name}`
    if (candidate in packages) return candidate
    if (!parent) return undefined
  }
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
