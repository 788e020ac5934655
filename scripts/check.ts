// Runs a tool of the project, which passes or fails.
import { spawn } from 'node:child_process'
import { resolve } from 'node:path'

export const home = resolve(import.meta.dirname, '..')

interface Options {
  environment?: Record<string, string>
  /** Prints the output of the tool only if it failed. */
  isBrief?: boolean
}

export function runCheckCommand(
  name: string,
  command: string,
  args: string[],
  { environment = {}, isBrief = false }: Options = {},
): Promise<boolean> {
  const started = Date.now()
  return new Promise(resolvePassed => {
    const child = spawn(resolve(home, 'node_modules/.bin', command), args, {
      cwd: home,
      env: { ...process.env, ...environment },
      shell: process.platform === 'win32',
    })
    let output = ''
    child.stdout.on('data', chunk => {
      output += chunk
    })
    child.stderr.on('data', chunk => {
      output += chunk
    })
    child.on('close', code => {
      const seconds = ((Date.now() - started) / 1000).toFixed(1)
      const showsOutput = code !== 0 || !isBrief
      console.log(
        `${isBrief ? '' : '\n'}━━ ${name}: ${code === 0 ? 'passed' : 'FAILED'} in ${seconds} s${showsOutput ? `\n${output.trim()}` : ''}`,
      )
      resolvePassed(code === 0)
    })
  })
}
