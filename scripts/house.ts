// Holds the imports of the house to its rules: floors, doors and rooms, no circles, no export that nobody uses.
// The rules read the folder names alone, so a new part is covered from its first file on.
import { readdirSync, readFileSync, statSync } from 'node:fs'
import { dirname, join, relative, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { type ESTree, parseSync } from 'vite'

export interface SourceFile {
  path: string
  text: string
}

interface Import {
  from: string
  to: string
  /** The names taken; `*` for all of them. */
  names: string[]
}

/** Every breach of the rules in these files, a line each. */
export function findBreaches(files: SourceFile[]): string[] {
  const paths = new Set(files.map(file => file.path))
  const parsed = files.map(file => ({ path: file.path, ...readModule(file, paths) }))
  const imports = parsed.flatMap(file => file.imports)
  const crossings = imports.filter(entry => !isTest(entry.from))
  return [
    ...crossings.flatMap(findFloorBreach),
    ...imports.flatMap(findRoomBreach),
    ...findCircles(
      crossings.map(entry => [entry.from, entry.to]),
      'files',
    ),
    ...findCircles(
      crossings.map(entry => [placeOf(entry.from), placeOf(entry.to)]),
      'folders',
    ),
    ...findUnusedExports(parsed, imports),
  ]
}

// --- floors -----------------------------------------------------------------------------------------------

const LOWER_FLOORS: Record<string, string[]> = {
  core: ['core'],
  ui: ['ui', 'core'],
  telephony: ['telephony', 'core'],
  people: ['people', 'telephony', 'ui', 'core'],
}

const MOVE_DOWN = 'move what both need down, or hand it in from above'

function findFloorBreach({ from, to }: Import): string[] {
  const source = locate(from)
  const target = locate(to)
  const refuse = (why: string) => [`${from} imports ${to}: ${why}`]
  if (source.building === 'renderer' && target.building === 'renderer') {
    const allowed = LOWER_FLOORS[source.floor]
    if (allowed && !allowed.includes(target.floor))
      return refuse(`${source.floor} stands below ${target.floor}; ${MOVE_DOWN}`)
    if (target.floor === 'app' && source.floor !== 'app') return refuse(`app is the top floor; ${MOVE_DOWN}`)
    return []
  }
  if (source.building === 'renderer' && target.building === 'shell') {
    return refuse('pages and shell share bridge alone; move what both need there')
  }
  if (source.building === 'renderer' && !['bridge', 'assets', 'locales'].includes(target.building)) {
    return refuse('the renderer stands on nothing but itself and the bridge')
  }
  if (source.building === 'shell' && !['shell', 'bridge'].includes(target.building)) {
    return refuse('the shell stands on nothing but itself and the bridge')
  }
  if (source.building === 'bridge' && target.building !== 'bridge') {
    return refuse('the bridge belongs to neither side; move what it needs there')
  }
  if (source.building === 'desktop-stand-in' && target.building !== 'desktop-stand-in') {
    return refuse('the stand-in knows nothing of the program that runs on it')
  }
  if (source.building === 'local-service' && target.building === 'renderer' && target.floor !== 'core') {
    return refuse('the local service shares renderer/core alone')
  }
  return []
}

// --- doors and rooms --------------------------------------------------------------------------------------

/** Their own folders are places of their own; everywhere else the part itself is the place. */
const DIVIDED = ['core', 'ui', 'telephony', 'people', 'inbox', 'admin', 'app']

function placeOf(path: string): string {
  const parts = dirname(path).split('/')
  if (parts[0] !== 'renderer') return parts[0] ?? ''
  return parts.slice(0, DIVIDED.includes(parts[1] ?? '') ? 3 : 2).join('/')
}

function findRoomBreach({ from, to }: Import): string[] {
  const place = placeOf(to)
  if (!to.startsWith('renderer/') || dirname(to) === place || placeOf(from) === place) return []
  return [`${from} imports ${to}: only ${place} enters its rooms; move it up to ${place} to make it a door`]
}

// --- circles ----------------------------------------------------------------------------------------------

function findCircles(edges: string[][], what: string): string[] {
  const targets = new Map<string, Set<string>>()
  for (const [from = '', to = ''] of edges) {
    if (from !== to) targets.set(from, (targets.get(from) ?? new Set()).add(to))
  }
  const found: string[] = []
  const state = new Map<string, 'open' | 'done'>()
  const visit = (node: string, trail: string[]): void => {
    state.set(node, 'open')
    for (const next of targets.get(node) ?? []) {
      if (state.get(next) === 'open') {
        const circle = [...trail.slice(trail.indexOf(next)), next]
        found.push(`a circle of ${what}: ${circle.join(' → ')}; move what they share to a place of its own`)
      } else if (!state.has(next)) visit(next, [...trail, next])
    }
    state.set(node, 'done')
  }
  for (const node of targets.keys()) if (!state.has(node)) visit(node, [node])
  return found
}

// --- exports ----------------------------------------------------------------------------------------------

function findUnusedExports(files: { path: string; exports: string[] }[], imports: Import[]): string[] {
  const used = new Map<string, Set<string>>()
  for (const entry of imports) {
    const names = used.get(entry.to) ?? new Set()
    for (const name of entry.names) names.add(name)
    used.set(entry.to, names)
  }
  return files
    .filter(file => !file.path.endsWith('.config.ts') && !isTest(file.path) && !isFoundByFolder(file.path))
    .flatMap(file => {
      const names = used.get(file.path)
      if (names?.has('*')) return []
      return file.exports
        .filter(name => !names?.has(name))
        .map(
          name =>
            `${file.path} exports ${name}: nobody uses it; keep it to the file, or mark it @public until its caller comes`,
        )
    })
}

// --- reading ----------------------------------------------------------------------------------------------

function readModule(file: SourceFile, paths: Set<string>): { imports: Import[]; exports: string[] } {
  const { program, comments } = parseSync(file.path, file.text)
  // Words that several later parts will share are marked `@public` until the first of them comes.
  const awaitsItsCaller = (start: number) =>
    comments.some(
      ({ value, end }) => value.includes('@public') && end <= start && !file.text.slice(end, start).trim(),
    )
  const imports: Import[] = []
  const exports: string[] = []
  const add = (specifier: string, names: string[]) => {
    const to = resolveImport(file.path, specifier, paths)
    if (to) imports.push({ from: file.path, to, names })
  }
  for (const node of program.body) {
    switch (node.type) {
      case 'ImportDeclaration':
        add(node.source.value, node.specifiers.map(importedName))
        break
      case 'ExportAllDeclaration':
        add(node.source.value, ['*'])
        break
      case 'ExportDefaultDeclaration':
        exports.push('default')
        break
      case 'ExportNamedDeclaration':
        if (node.source)
          add(
            node.source.value,
            node.specifiers.map(entry => nameOf(entry.local)),
          )
        if (awaitsItsCaller(node.start)) break
        exports.push(
          ...node.specifiers.map(entry => nameOf(entry.exported)),
          ...declaredNames(node.declaration),
        )
        break
    }
  }
  // Imports inside functions, and the module paths that tests replace.
  for (const match of file.text.matchAll(/\bimport\(\s*'([^']+)'\s*\)/g)) add(match[1] ?? '', ['*'])
  // Folders that are taken as a whole.
  for (const match of file.text.matchAll(/\bimport\.meta\.glob\b[^(]*\(\s*'([^']+)\*(\.\w+)'/g)) {
    const start = join(dirname(file.path), match[1] ?? '')
    const isTaken = (path: string) => dirname(path) === dirname(`${start}x`) && path.endsWith(match[2] ?? '')
    for (const to of [...paths].filter(isTaken)) imports.push({ from: file.path, to, names: ['*'] })
  }
  return { imports, exports }
}

function importedName(entry: ESTree.ImportDeclarationSpecifier): string {
  if (entry.type === 'ImportNamespaceSpecifier') return '*'
  return entry.type === 'ImportDefaultSpecifier' ? 'default' : nameOf(entry.imported)
}

function nameOf(node: ESTree.ModuleExportName): string {
  return node.type === 'Literal' ? node.value : node.name
}

function declaredNames(declaration: ESTree.Declaration | null): string[] {
  if (!declaration) return []
  if (declaration.type === 'VariableDeclaration') {
    return declaration.declarations.flatMap(entry => (entry.id.type === 'Identifier' ? [entry.id.name] : []))
  }
  return 'id' in declaration && declaration.id?.type === 'Identifier' ? [declaration.id.name] : []
}

function resolveImport(from: string, specifier: string, paths: Set<string>): string | undefined {
  const bare = specifier.replace(/\?.*$/, '')
  const base = bare.startsWith('@/')
    ? join('renderer', bare.slice(2))
    : bare.startsWith('.')
      ? join(dirname(from), bare)
      : undefined
  if (!base) return undefined
  return [base, `${base}.ts`, `${base}.tsx`, `${base}/index.ts`].find(path => paths.has(path))
}

function locate(path: string): { building: string; floor: string } {
  const [building = '', floor = ''] = path.split('/')
  return { building, floor }
}

/** The local service takes whatever stands there. */
function isFoundByFolder(path: string): boolean {
  return dirname(path) === 'local-service/records'
}

function isTest(path: string): boolean {
  return /\.test\.tsx?$/.test(path) || path.endsWith('/test-setup.ts') || path.startsWith('e2e/')
}

// --- the program ------------------------------------------------------------------------------------------

const BUILDINGS = [
  'renderer',
  'bridge',
  'shell',
  'local-service',
  'desktop-stand-in',
  'e2e',
  'stage',
  'scripts',
]

function readSources(home: string): SourceFile[] {
  const walk = (folder: string): string[] =>
    readdirSync(folder).flatMap(name => {
      const path = join(folder, name)
      return statSync(path).isDirectory() ? walk(path) : /\.tsx?$/.test(name) ? [path] : []
    })
  return BUILDINGS.map(name => join(home, name))
    .filter(folder => statSync(folder, { throwIfNoEntry: false })?.isDirectory())
    .flatMap(walk)
    .map(path => ({ path: relative(home, path), text: readFileSync(path, 'utf8') }))
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const files = readSources(resolve(import.meta.dirname, '..'))
  const breaches = findBreaches(files)
  for (const breach of breaches) console.error(breach)
  console.log(`The house: ${files.length} files, ${breaches.length} breaches`)
  if (breaches.length > 0) process.exitCode = 1
}
