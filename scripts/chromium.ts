import { execFileSync } from 'node:child_process'

/** The machine's own Chromium: nothing is downloaded. */
export function findChromium(): string {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  for (const name of ['chromium', 'chromium-browser', 'google-chrome']) {
    try {
      return execFileSync('which', [name], { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] }).trim()
    } catch {
      // The next name may be there.
    }
  }
  throw new Error('No Chromium on this machine: install one or name it in CHROMIUM.')
}
