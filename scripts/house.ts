// `npm run house` checks the structure: layers, private folders, import cycles, unused exports and missing translations.
// It reads the folder names, so it covers a new feature from its first file.
import { readdirSync, readFileSync, statSync } from 'node:fs'
import { posix, relative, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { type ESTree, parseSync } from 'vite'

// All paths contain `/`, also on Windows.
const { basename, dirname, join } = posix

export interface SourceFile {
  path: string
  text: string
}

interface Import {
  from: string
  to: string
  /** The imported names; `*` stands for all of them. */
  names: string[]
}

/** Returns a message for each breach of the rules for layers, private folders, import cycles and exports. */
export function getStructureErrors(files: SourceFile[]): string[] {
  const paths = new Set(files.map(file => file.path))
  const parsed = files.map(file => ({ path: file.path, ...readModule(file, paths) }))
  const imports = parsed.flatMap(file => file.imports)
  const crossings = imports.filter(entry => !isTest(entry.from) && !isConfiguration(entry.from))
  return [
    ...crossings.flatMap(findLayerBreach),
    ...imports.flatMap(findPrivateImport),
    ...findCycles(
      crossings.map(entry => [entry.from, entry.to]),
      'files',
    ),
    ...findCycles(
      crossings.map(entry => [getFeatureFolder(entry.from), getFeatureFolder(entry.to)]),
      'folders',
    ),
    ...findExportErrors(parsed, imports),
  ]
}

// --- imports between layers -------------------------------------------------------------------------------

/** What each layer of the renderer may import. Features may import all of them. */
const LOWER_LAYERS: Record<string, string[]> = {
  core: ['core'],
  ui: ['ui', 'core'],
  telephony: ['telephony', 'core'],
  people: ['people', 'telephony', 'ui', 'core'],
}

const MOVE_DOWN = 'move the shared code to a lower layer, or pass it as an argument'

function findLayerBreach({ from, to }: Import): string[] {
  const source = getLocation(from)
  const target = getLocation(to)
  const createMessage = (reason: string) => [`${from} imports ${to}: ${reason}`]
  if (source.program === 'renderer' && target.program === 'renderer') {
    const allowed = LOWER_LAYERS[source.layer]
    if (allowed && !allowed.includes(target.layer))
      return createMessage(`${source.layer} is a lower layer than ${target.layer}; ${MOVE_DOWN}`)
    if (target.layer === 'app' && source.layer !== 'app')
      return createMessage(`app is the top layer; ${MOVE_DOWN}`)
    return []
  }
  if (source.program === 'renderer' && target.program === 'shell') {
    return createMessage('renderer and shell share only bridge/; move the shared code there')
  }
  if (source.program === 'renderer' && !['bridge', 'assets', 'locales'].includes(target.program)) {
    return createMessage('the renderer imports only itself and bridge/')
  }
  if (source.program === 'shell' && !['shell', 'bridge'].includes(target.program)) {
    return createMessage('the shell imports only itself and bridge/')
  }
  if (source.program === 'bridge' && target.program !== 'bridge') {
    return createMessage('bridge/ imports nothing from the programs that share it; move the code there')
  }
  if (source.program === 'desktop-stand-in' && target.program !== 'desktop-stand-in') {
    return createMessage('the stand-in must not depend on the app that runs on it')
  }
  if (source.program === 'local-service' && target.program === 'renderer' && target.layer !== 'core') {
    return createMessage('the local service may import only renderer/core')
  }
  return []
}

// --- imports from private folders -------------------------------------------------------------------------

/** The folders of the renderer in which each sub-folder is a feature of its own. */
const GROUPS = ['core', 'ui', 'telephony', 'people', 'inbox', 'admin', 'app']

/** Returns the folder of the feature that a file belongs to. */
function getFeatureFolder(path: string): string {
  const parts = dirname(path).split('/')
  if (parts[0] !== 'renderer') return parts[0] ?? ''
  return parts.slice(0, GROUPS.includes(parts[1] ?? '') ? 3 : 2).join('/')
}

function findPrivateImport({ from, to }: Import): string[] {
  const feature = getFeatureFolder(to)
  if (!to.startsWith('renderer/') || dirname(to) === feature || getFeatureFolder(from) === feature) return []
  return [
    `${from} imports ${to}: the sub-folders of ${feature} are private; move the file up to make it public`,
  ]
}

// --- import cycles ----------------------------------------------------------------------------------------

function findCycles(edges: string[][], unit: string): string[] {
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
        const cycle = [...trail.slice(trail.indexOf(next)), next]
        found.push(
          `import cycle between ${unit}: ${cycle.join(' → ')}; move the shared code to a file of its own`,
        )
      } else if (!state.has(next)) visit(next, [...trail, next])
    }
    state.set(node, 'done')
  }
  for (const node of targets.keys()) if (!state.has(node)) visit(node, [node])
  return found
}

// --- unused exports ---------------------------------------------------------------------------------------

/** The names that one statement exports. */
interface Export {
  names: string[]
  /** Whether its comment contains `@public`, because later features will use it. */
  isMarkedPublic: boolean
}

/** Finds exports without a user in another file, and `@public` tags of exports that have one by now. */
function findExportErrors(files: { path: string; exports: Export[] }[], imports: Import[]): string[] {
  const importers = new Map(
    imports.flatMap(({ from, to, names }) => names.map(name => [`${to} ${name}`, from] as const)),
  )
  return files
    .filter(({ path }) => !isConfiguration(path) && !isTest(path) && !isFoundByFolder(path))
    .flatMap(({ path, exports }) => {
      const findImporter = (name: string) => importers.get(`${path} ${name}`) ?? importers.get(`${path} *`)
      return exports.flatMap(({ names, isMarkedPublic }) => {
        const unusedNames = names.filter(name => !findImporter(name))
        if (!isMarkedPublic) {
          return unusedNames.map(
            name =>
              `${path} exports ${name}, but no file imports it; remove the export, or mark it @public until it has a user`,
          )
        }
        const [name] = names
        if (name === undefined || unusedNames.length > 0) return []
        return `${path} marks ${name} as @public, but ${findImporter(name)} imports it; remove the tag`
      })
    })
}

// --- parsing modules --------------------------------------------------------------------------------------

function readModule(file: SourceFile, paths: Set<string>): { imports: Import[]; exports: Export[] } {
  const { program, comments } = parseSync(file.path, file.text)
  const isMarkedPublic = (start: number) =>
    comments.some(
      ({ value, end }) => value.includes('@public') && end <= start && !file.text.slice(end, start).trim(),
    )
  const imports: Import[] = []
  const exports: Export[] = []
  const add = (specifier: string, names: string[]) => {
    const to = resolveImport(file.path, specifier, paths)
    if (to) imports.push({ from: file.path, to, names })
  }
  for (const node of program.body) {
    switch (node.type) {
      case 'ImportDeclaration':
        add(node.source.value, node.specifiers.map(getImportedName))
        break
      case 'ExportAllDeclaration':
        add(node.source.value, ['*'])
        break
      case 'ExportDefaultDeclaration':
        exports.push({ names: ['default'], isMarkedPublic: isMarkedPublic(node.start) })
        break
      case 'ExportNamedDeclaration':
        if (node.source)
          add(
            node.source.value,
            node.specifiers.map(entry => getExportName(entry.local)),
          )
        exports.push({
          names: [
            ...node.specifiers.map(entry => getExportName(entry.exported)),
            ...listDeclaredNames(node.declaration),
          ],
          isMarkedPublic: isMarkedPublic(node.start),
        })
        break
    }
  }
  // A dynamic import counts as one of all exports.
  for (const match of file.text.matchAll(/\bimport\(\s*'([^']+)'\s*\)/g)) add(match[1] ?? '', ['*'])
  // `import.meta.glob` imports all files of a folder.
  for (const match of file.text.matchAll(/\bimport\.meta\.glob\b[^(]*\(\s*'([^']+)\*(\.\w+)'/g)) {
    const start = join(dirname(file.path), match[1] ?? '')
    const matches = (path: string) => dirname(path) === dirname(`${start}x`) && path.endsWith(match[2] ?? '')
    for (const to of [...paths].filter(matches)) imports.push({ from: file.path, to, names: ['*'] })
  }
  return { imports, exports }
}

function getImportedName(entry: ESTree.ImportDeclarationSpecifier): string {
  if (entry.type === 'ImportNamespaceSpecifier') return '*'
  return entry.type === 'ImportDefaultSpecifier' ? 'default' : getExportName(entry.imported)
}

function getExportName(node: ESTree.ModuleExportName): string {
  return node.type === 'Literal' ? node.value : node.name
}

function listDeclaredNames(declaration: ESTree.Declaration | null): string[] {
  if (!declaration) return []
  if (declaration.type === 'VariableDeclaration') {
    return declaration.declarations.flatMap(entry => (entry.id.type === 'Identifier' ? [entry.id.name] : []))
  }
  return 'id' in declaration && declaration.id?.type === 'Identifier' ? [declaration.id.name] : []
}

function resolveImport(from: string, specifier: string, paths: Set<string>): string | undefined {
  const withoutQuery = specifier.replace(/\?.*$/, '')
  const base = withoutQuery.startsWith('@/')
    ? join('renderer', withoutQuery.slice(2))
    : withoutQuery.startsWith('.')
      ? join(dirname(from), withoutQuery)
      : undefined
  if (!base) return undefined
  return [base, `${base}.ts`, `${base}.tsx`, `${base}/index.ts`].find(path => paths.has(path))
}

function getLocation(path: string): { program: string; layer: string } {
  const [program = '', layer = ''] = path.split('/')
  return { program, layer }
}

/** Returns whether the local service finds this file by its folder, so that no other file imports it by name. */
function isFoundByFolder(path: string): boolean {
  return dirname(path) === 'local-service/records'
}

/** Returns whether a tool reads this file, which no other file then imports. */
function isConfiguration(path: string): boolean {
  return path.endsWith('.config.ts')
}

function isTest(path: string): boolean {
  return /\.test\.tsx?$/.test(path) || path.endsWith('/test-setup.ts') || path.startsWith('e2e/')
}

// --- missing translations ---------------------------------------------------------------------------------

/** The languages whose tables must have every text. Tables such as `en-GB` have only what differs there. */
const COMPLETE_TABLES = ['es', 'fr-CA', 'ko', 'ne', 'te']

/** Returns a message for each English text that a language lacks. */
export function getMissingTranslationErrors(tables: Record<string, object>): string[] {
  const keys = listKeys(tables.en ?? {})
  return COMPLETE_TABLES.flatMap(language => {
    const translated = new Set(listKeys(tables[language] ?? {}))
    return keys
      .filter(key => !translated.has(key))
      .map(key => `locales/${language}.json has no ${key}; locales/rules/${language}.md says how to word it`)
  })
}

function listKeys(table: object, path = ''): string[] {
  return Object.entries(table).flatMap(([name, value]) =>
    typeof value === 'object' && value !== null ? listKeys(value, `${path}${name}.`) : [path + name],
  )
}

// --- command line -----------------------------------------------------------------------------------------

const PROGRAMS = [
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
  const configurations = readdirSync(home).filter(name => name.endsWith('.config.ts'))
  return PROGRAMS.map(name => join(home, name))
    .filter(folder => statSync(folder, { throwIfNoEntry: false })?.isDirectory())
    .flatMap(walk)
    .concat(configurations.map(name => join(home, name)))
    .map(path => ({ path: relative(home, path).replaceAll('\\', '/'), text: readFileSync(path, 'utf8') }))
}

function readTables(home: string): Record<string, object> {
  const folder = join(home, 'locales')
  const files = readdirSync(folder).filter(name => name.endsWith('.json'))
  return Object.fromEntries(
    files.map(name => [basename(name, '.json'), JSON.parse(readFileSync(join(folder, name), 'utf8'))]),
  )
}

if (process.argv[1] === fileURLToPath(import.meta.url)) {
  const home = resolve(import.meta.dirname, '..')
  const files = readSources(home)
  const problems = [...getStructureErrors(files), ...getMissingTranslationErrors(readTables(home))]
  for (const problem of problems) console.error(problem)
  console.log(`Structure: ${files.length} files, ${problems.length} problems`)
  if (problems.length > 0) process.exitCode = 1
}
