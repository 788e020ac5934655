// The files that lie outside the app's archive, because the system itself has to open them. Each start of the app looks
// whether they are all there.
import { existsSync, readdirSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

export function listUnpackedFiles(resources: string): void {
  const folder = join(resources, 'app.asar.unpacked')
  const paths = existsSync(folder) ? readdirSync(folder, { recursive: true, encoding: 'utf8' }) : []
  const files: Record<string, number | null> = {}
  for (const path of paths.sort()) {
    const facts = statSync(join(folder, path))
    if (facts.isFile()) files[path.replaceAll('\\', '/')] = isSignedLater(path) ? null : facts.size
  }
  writeFileSync(join(resources, 'unpacked-manifest.json'), JSON.stringify({ files }))
}

/** A signature makes a program larger. */
function isSignedLater(path: string): boolean {
  return /(\.(exe|dll|node|dylib|so)|[\\/][^.\\/]+)$/.test(`/${path}`)
}
