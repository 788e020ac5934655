// Writes a list of the files outside the archive of the app, which the system itself has to open. The app checks at
// each start that they all exist.
import { existsSync, readdirSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

export function writeUnpackedFilesManifest(resources: string): void {
  const folder = join(resources, 'app.asar.unpacked')
  const paths = existsSync(folder) ? readdirSync(folder, { recursive: true, encoding: 'utf8' }) : []
  const files: Record<string, number | null> = {}
  for (const path of paths.sort()) {
    const stats = statSync(join(folder, path))
    if (stats.isFile()) files[path.replaceAll('\\', '/')] = isSignedLater(path) ? null : stats.size
  }
  writeFileSync(join(resources, 'unpacked-manifest.json'), JSON.stringify({ files }))
}

/** Returns whether a file is signed later, which makes it larger. */
function isSignedLater(path: string): boolean {
  return /(\.(exe|dll|node|dylib|so)|[\\/][^.\\/]+)$/.test(`/${path}`)
}
