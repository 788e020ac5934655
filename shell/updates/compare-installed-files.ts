// Compares the installed files outside the app's archive with the list that the build has created.
import { readFile, rm, stat, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

interface Unreadable {
  path: string
  code: string
}

export type InstalledFilesComparison =
  | { status: 'complete'; fileCount: number }
  | {
      status: 'incomplete'
      fileCount: number
      missing: string[]
      resized: string[]
      unreadable: Unreadable[]
    }
  | { status: 'unverifiable'; reason: string; unreadable?: Unreadable[] }

const DAY_MS = 86_400_000

export async function compareInstalledFiles(resources: string): Promise<InstalledFilesComparison> {
  let files: unknown
  try {
    files = Object(JSON.parse(await readFile(join(resources, 'unpacked-manifest.json'), 'utf8'))).files
  } catch (error) {
    return { status: 'unverifiable', reason: readCode(error) ?? String(error) }
  }
  if (typeof files !== 'object' || !files) return { status: 'unverifiable', reason: 'malformed manifest' }
  const missing: string[] = []
  const resized: string[] = []
  const unreadable: Unreadable[] = []
  const entries = Object.entries(files)
  const sizes = await Promise.all(
    entries.map(([path]) => readSize(join(resources, 'app.asar.unpacked', path))),
  )
  entries.forEach(([path, expected], index) => {
    const size = sizes[index]
    if (size === 'ENOENT' || size === 'ENOTDIR') missing.push(path)
    else if (typeof size === 'string') unreadable.push({ path, code: size })
    else if (expected !== null && expected !== size) resized.push(path)
  })
  const fileCount = entries.length
  if (missing.length + resized.length > 0) {
    return { status: 'incomplete', fileCount, missing, resized, unreadable }
  }
  if (unreadable.length > 0) return { status: 'unverifiable', reason: 'unreadable files', unreadable }
  return { status: 'complete', fileCount }
}

/** Returns the size of a file, or the error code if it can't be read. */
async function readSize(path: string): Promise<number | string> {
  try {
    return (await stat(path)).size
  } catch (error) {
    return readCode(error) ?? 'unknown'
  }
}

function readCode(error: unknown): string | undefined {
  const { code } = Object(error)
  return typeof code === 'string' ? code : undefined
}

interface ReportOptions {
  /** The path of the file that stores when and what was last reported. */
  file: string
  version: string
  now: number
  report: (result: InstalledFilesComparison) => void
}

/** Reports a result that isn't `complete`, but not again within a day unless the version or the status has changed. */
export async function reportDifferencesOnceADay(
  result: InstalledFilesComparison,
  { file, version, now, report }: ReportOptions,
): Promise<void> {
  const { status } = result
  if (status === 'complete') {
    await rm(file, { force: true })
    return
  }
  const last = await readFile(file, 'utf8')
    .then(text => Object(JSON.parse(text)))
    .catch(() => ({}))
  const wasReported = last.version === version && last.status === status && now - last.reportedAt < DAY_MS
  if (wasReported) return
  report(result)
  await writeFile(file, JSON.stringify({ version, status, reportedAt: now }))
}
