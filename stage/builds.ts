// The builds that journeys use. A missing or outdated build causes an error that names the command for it.
import { readdirSync, statSync } from 'node:fs'
import { join, resolve } from 'node:path'

const home = resolve(import.meta.dirname, '..')

const PAGES = ['renderer', 'bridge', 'locales', 'assets', 'vite.config.ts', 'package-lock.json']

const BUILDS = {
  release: { folder: 'renderer', sources: PAGES, command: 'npx vite build' },
  kit: { folder: 'renderer-kit', sources: PAGES, command: 'npx vite build --mode kit' },
  phone: {
    folder: 'renderer-phone',
    sources: [...PAGES, 'stage/phone-page'],
    command: 'npx vite build --mode phone',
  },
  shell: {
    folder: 'shell',
    sources: ['shell', 'bridge', 'package-lock.json'],
    command: 'npx vite build --config shell/build.config.ts',
  },
}
export type BuildName = keyof typeof BUILDS

const checked = new Set<BuildName>()

/** Returns the folder of this build. Throws if the build is missing or older than its sources. */
export function getBuildFolder(name: BuildName): string {
  const { folder, sources, command } = BUILDS[name]
  const path = join(home, 'dist', folder)
  if (checked.has(name)) return path
  const builtAt = findNewest(path)
  if (builtAt === 0) throw new Error(`dist/${folder} is missing: ${command}`)
  // Changes made after the journeys have started are meant for the next run.
  const startedAt = Number(process.env.JOURNEYS_STARTED_AT ?? Date.now())
  const isNewer = (changedAt: number) => changedAt > builtAt && changedAt < startedAt
  if (sources.some(source => findNewest(join(home, source), isNewer) > 0)) {
    throw new Error(`dist/${folder} is older than its sources: ${command}`)
  }
  checked.add(name)
  return path
}

/** Returns when the newest of these files was changed, or 0 without any. */
function findNewest(path: string, isIncluded = (_changedAt: number) => true): number {
  const found = statSync(path, { throwIfNoEntry: false })
  if (!found) return 0
  if (!found.isDirectory()) return isIncluded(found.mtimeMs) ? found.mtimeMs : 0
  const names = readdirSync(path).filter(name => !/\.test\./.test(name))
  return Math.max(0, ...names.map(name => findNewest(join(path, name), isIncluded)))
}
