// Sets up a new machine: installs the packages of the lock file, and Chromium for the app's windows and the tests. With
// `--tests` it adds Chromium's headless build, which makes the journeys faster, and with `--installer` the programs that
// the tests of the Windows installer need.
// This file is plain JavaScript, because it runs before anything is installed.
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

let hasNewPackageLists = false
const canRun = (name, option = '--version') => spawnSync(name, [option], { stdio: 'ignore' }).status === 0
const browsers = ['chromium', 'chromium-browser', 'google-chrome']

if (!process.env.CHROMIUM_PATH && !browsers.some(name => canRun(name))) {
  installPrograms('Chromium', ['chromium', 'fonts-liberation'])
}
if (process.argv.includes('--tests') && !process.env.CHROMIUM_PATH && !canRun('chromium-headless-shell')) {
  installPrograms("Chromium's headless build", ['chromium-headless-shell'])
}
if (process.argv.includes('--installer') && !(canRun('makensis', '-VERSION') && canRun('wine'))) {
  installPrograms('NSIS and Wine', ['nsis', 'wine', 'wine64'])
}

/** Installs programs with `apt-get` if that needs no password. Other machines work without these programs. */
function installPrograms(title, packages) {
  if (process.platform !== 'linux' || process.getuid?.() !== 0 || !existsSync('/usr/bin/apt-get')) return
  console.log(`Installing ${title} …`)
  // A new machine has old package lists, which name old versions of these programs.
  if (!hasNewPackageLists) spawnSync('apt-get', ['update', '-q'], { stdio: 'ignore' })
  hasNewPackageLists = true
  const { status } = spawnSync('apt-get', ['install', '-y', '-q', '--no-install-recommends', ...packages], {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  })
  if (status !== 0) console.warn(`${title} could not be installed.`)
}
