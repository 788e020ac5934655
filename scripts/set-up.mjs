// Makes a fresh machine ready: the packages of the lock file and a Chromium for the windows and the tests.
// Plain JavaScript, because it runs before anything is installed.
import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { resolve } from 'node:path'

const home = resolve(import.meta.dirname, '..')
const lock = readFileSync(resolve(home, 'package-lock.json'), 'utf8')
const installedLock = resolve(home, 'node_modules/.installed-lock.json')

if (!existsSync(installedLock) || readFileSync(installedLock, 'utf8') !== lock) {
  console.log('Installing the packages of package-lock.json …')
  execFileSync('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
    cwd: home,
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
  writeFileSync(installedLock, lock)
}

const browsers = ['chromium', 'chromium-browser', 'google-chrome']
const isOnPath = name => spawnSync(name, ['--version'], { stdio: 'ignore' }).status === 0
const hasBrowser = () => Boolean(process.env.CHROMIUM_PATH) || browsers.some(isOnPath)

// Only a machine that can install without asking anybody gets one; elsewhere the start prints the web address.
if (
  process.platform === 'linux' &&
  process.getuid?.() === 0 &&
  existsSync('/usr/bin/apt-get') &&
  !hasBrowser()
) {
  console.log('Installing Chromium …')
  const install = () =>
    spawnSync('apt-get', ['install', '-y', '-q', '--no-install-recommends', 'chromium', 'fonts-liberation'], {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    }).status === 0
  if (!install()) {
    spawnSync('apt-get', ['update', '-q'], { stdio: 'ignore' })
    if (!install()) console.warn('Chromium could not be installed.')
  }
}
