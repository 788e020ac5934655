import { spawn, spawnSync } from 'node:child_process'
import { createServer } from 'node:net'
import { resolve } from 'node:path'
import { expect, test } from '@playwright/test'

/** Returns a port that was free a moment ago. */
async function findFreePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1')
  await new Promise(done => server.once('listening', done))
  const address = server.address()
  await new Promise(done => server.close(done))
  if (typeof address !== 'object' || !address) throw new Error('The server had no port.')
  return address.port
}

const isWindows = process.platform === 'win32'

/** Ends a program and all that it has started. */
function endProcessTree(id: number): void {
  if (isWindows) spawnSync('taskkill', ['/pid', String(id), '/t', '/f'])
  else process.kill(-id, 'SIGTERM')
}

test('npm start prints the address of the app, and a user to sign in with', async ({ page }) => {
  const port = await findFreePort()
  const options = {
    cwd: resolve(import.meta.dirname, '..'),
    env: { ...process.env, PORT: String(port), NO_WINDOW: '1' },
    // On Windows, npm is a script.
    shell: isWindows,
  }
  const program = spawn('npm', ['start'], { ...options, detached: !isWindows })
  try {
    let output = ''
    program.stdout.on('data', chunk => {
      output += chunk
    })
    const welcome = /^The app: (http:\/\/localhost:\d+\/) \(sign in as (\S+) with (\S+)\)$/m
    await expect(() => expect(output).toMatch(welcome)).toPass({ timeout: 90_000 })
    const [, address = '', name = '', password = ''] = welcome.exec(output) ?? []
    expect(address).toBe(`http://localhost:${port}/`)
    await page.goto(address)
    await page.locator('#username-input').fill(name)
    await page.locator('#password-input').fill(password)
    await page.keyboard.press('Enter')
    await expect(page).toHaveURL(`${address}calls`)
    const { status, stderr } = spawnSync('npm', ['start'], { ...options, encoding: 'utf8' })
    expect([status, stderr]).toEqual([1, expect.stringContaining(`Port ${port} is in use.`)])
  } finally {
    if (program.pid && program.exitCode === null) endProcessTree(program.pid)
  }
})
