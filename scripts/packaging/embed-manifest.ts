// Without a manifest that allows them, Windows rejects paths of more than 260 characters.
import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { join } from 'node:path'

const TOOL_FOLDERS = [
  'node_modules/.bin',
  'node_modules/app-builder-lib/node_modules/.bin',
  'node_modules/rcedit/bin',
]
/**
 * Off Windows the native build comes first, because an `.exe` needs Wine there.
 */
const EDITORS = process.platform === 'win32' ? ['rcedit-x64.exe', 'rcedit.exe'] : ['rcedit', 'rcedit-x64.exe']
const CONSEQUENCE = 'Long path support may not be enabled.'

/**
 * A missing manifest, program or editor leads only to a warning, and `embed` catches its own
 * errors, so packaging goes on without the manifest.
 */
export function embedWindowsManifest(project: string, program: string): void {
  const manifest = join(project, 'resources/win/app.manifest')
  const editor = findEditor(project)
  if (!existsSync(manifest)) console.warn(`Manifest file not found: ${manifest}`)
  else if (!existsSync(program)) console.warn(`Executable not found: ${program}`)
  else if (!editor) console.warn(`rcedit not found. Manifest embedding skipped. ${CONSEQUENCE}`)
  else embed(editor, program, manifest)
}

function embed(editor: string, program: string, manifest: string): void {
  console.log(`Embedding long path manifest into ${program}`)
  try {
    runEditor(editor, [program, '--application-manifest', manifest])
    console.log('Long path manifest embedded successfully')
  } catch (error) {
    console.error(
      `Error embedding manifest: ${error instanceof Error ? error.message : error}. ${CONSEQUENCE}`,
    )
  }
}

function findEditor(project: string): string | undefined {
  // Both names of one folder come before the next folder, so the order of `TOOL_FOLDERS` outranks
  // that of `EDITORS`.
  const candidates = TOOL_FOLDERS.flatMap(folder => EDITORS.map(name => join(project, folder, name)))
  const found = candidates.find(path => existsSync(path))
  if (found) return found
  try {
    // The last resort is an editor on the search path: the call throws if there is none, and the
    // bare name is returned if it works.
    runEditor('rcedit', ['--help'])
    return 'rcedit'
  } catch {
    return undefined
  }
}

/** Runs the editor without a shell, which would interpret the name of an edition as commands. */
function runEditor(editor: string, options: string[]): void {
  const needsWine = editor.endsWith('.exe') && process.platform !== 'win32'
  // On Linux `rcedit-x64.exe` becomes the first argument of `wine`, ahead of the options.
  const [program, firstOptions] = needsWine ? ['wine', [editor]] : [editor, []]
  // A failing exit code throws, and the piped error output becomes part of the message that
  // `embed` prints.
  execFileSync(program, [...firstOptions, ...options], { stdio: ['ignore', 'ignore', 'pipe'] })
}
