// Runs a tool of the project, which passes or fails.
import { spawn } from 'node:child_process'
import { resolve } from 'node:path'

export const home = resolve(import.meta.dirname, '..')

/** The scripts of the tools. Windows could start their commands in `node_modules/.bin` only with a shell. */
const TOOLS = {
  biome: '@biomejs/biome/bin/biome',
  playwright: '@playwright/test/cli.js',
  tsc: 'typescript/bin/tsc',
  tsx: 'tsx/dist/cli.mjs',
  vite: 'vite/bin/vite.js',
  vitest: 'vitest/vitest.mjs',
}

export type Tool = keyof typeof TOOLS

interface Options {
  environment?: Record<string, string>
  /** Prints the output of the tool only if it fails, instead of while it runs. */
  isBrief?: boolean
}

export function runCheckCommand(
  name: string,
  tool: Tool,
  args: string[],
  { environment = {}, isBrief = false }: Options = {},
): Promise<boolean> {
  const started = Date.now()
  if (!isBrief) console.log(`\n━━ ${name}`)
  return new Promise(resolvePassed => {
    const child = spawn(process.execPath, [resolve(home, 'node_modules', TOOLS[tool]), ...args], {
      cwd: home,
      env: { ...process.env, ...environment },
      stdio: isBrief ? 'pipe' : 'inherit',
    })
    let output = ''
    for (const stream of [child.stdout, child.stderr]) {
      stream?.on('data', chunk => {
        output += chunk
      })
    }
    child.on('close', code => {
      const seconds = ((Date.now() - started) / 1000).toFixed(1)
      console.log(`━━ ${name}: ${code === 0 ? 'passed' : 'FAILED'} in ${seconds} s`)
      if (code !== 0 && output) console.log(output.trim())
      resolvePassed(code === 0)
    })
  })
}
