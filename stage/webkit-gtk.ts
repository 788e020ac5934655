// Drives WebKitGTK, the nearest to Safari that runs on Linux, through the WebDriver protocol. Debian has it in the
// packages `webkit2gtk-driver` and `xvfb`.
import { type ChildProcess, spawn, spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { setTimeout as wait } from 'node:timers/promises'

/** The key of an element's reference in the WebDriver protocol. */
const ELEMENT = 'element-6066-11e4-a52e-4f735466cecf'

const browser = ['x86_64', 'aarch64']
  .flatMap(machine =>
    ['webkitgtk-6.0', 'webkit2gtk-4.1'].map(name => `/usr/lib/${machine}-linux-gnu/${name}/MiniBrowser`),
  )
  .find(path => existsSync(path))

export function isWebKitGtkInstalled(): boolean {
  const hasProgram = (name: string) => spawnSync('which', [name]).status === 0
  return browser !== undefined && hasProgram('WebKitWebDriver') && hasProgram('Xvfb')
}

export class WebKitGtkPage {
  private constructor(
    private readonly session: string,
    private readonly programs: ChildProcess[],
  ) {}

  static async open(port: number): Promise<WebKitGtkPage> {
    const display = `:${port}`
    const env = { ...process.env, DISPLAY: display, GDK_BACKEND: 'x11', LIBGL_ALWAYS_SOFTWARE: '1' }
    const programs = [
      spawn('Xvfb', [display, '-screen', '0', '1280x800x24', '-nolisten', 'tcp'], { stdio: 'ignore' }),
      spawn('WebKitWebDriver', [`--port=${port}`], { stdio: 'ignore', env }),
    ]
    const driver = `http://127.0.0.1:${port}`
    const options = { binary: browser, args: ['--automation'] }
    const capabilities = { alwaysMatch: { acceptInsecureCerts: true, 'webkitgtk:browserOptions': options } }
    for (let attempt = 0; ; attempt++) {
      try {
        const { sessionId } = await send('POST', `${driver}/session`, { capabilities })
        return new WebKitGtkPage(`${driver}/session/${sessionId}`, programs)
      } catch (error) {
        if (attempt === 50) throw error
        await wait(200)
      }
    }
  }

  async goto(url: string): Promise<void> {
    await send('POST', `${this.session}/url`, { url })
  }

  /** Runs a script in the page as the body of a function. */
  run(script: string, ...args: unknown[]): Promise<unknown> {
    return send('POST', `${this.session}/execute/sync`, { script, args })
  }

  async click(selector: string): Promise<void> {
    const found = await send('POST', `${this.session}/element`, { using: 'css selector', value: selector })
    await send('POST', `${this.session}/element/${found[ELEMENT]}/click`, {})
  }

  async close(): Promise<void> {
    await send('DELETE', this.session).catch(() => {})
    for (const program of this.programs.toReversed()) program.kill()
  }
}

async function send(method: string, url: string, body?: object) {
  const response = await fetch(url, { method, ...(body && { body: JSON.stringify(body) }) })
  const { value } = await response.json()
  if (!response.ok) throw new Error(`${value.error}: ${value.message}`)
  return value
}
