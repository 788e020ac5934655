// Simulates the installer of an update. Its arguments are the resources folder of the program, the downloaded file and
// the options of the update library. The first line of the file describes the release as JSON.
const { appendFileSync, readFileSync, renameSync, writeFileSync } = require('node:fs')
const { dirname, join } = require('node:path')
const { setTimeout: pause } = require('node:timers/promises')

/** After this time, the installer terminates the program. */
const QUIT_TIMEOUT_MS = 1300

const [resources, file, ...options] = process.argv.slice(2)
const { version, channel, stops } = JSON.parse(readFileSync(file, 'utf8').split('\n', 1)[0])
const program = Number(process.env.DESKTOP_PROGRAM)

install()

async function install() {
  const began = Date.now() - process.uptime() * 1000
  writeStatus('started')
  while (isRunning() && Date.now() - began < QUIT_TIMEOUT_MS) await pause(10)
  if (isRunning()) process.kill(program, 'SIGKILL')
  const facts = { version, options, waitedMs: Math.round(Date.now() - began) }
  appendFileSync(join(resources, 'installers'), `${JSON.stringify(facts)}\n`)
  if (!stops) {
    const manifest = join(resources, 'app/package.json')
    const former = JSON.parse(readFileSync(manifest, 'utf8'))
    writeFileSync(manifest, JSON.stringify({ ...former, version, buildEnv: channel }))
    writeStatus('installed')
  }
  const isWanted = !stops && options.includes('--force-run')
  const state = join(resources, 'installer-state')
  // The launcher may read the file at any time.
  writeFileSync(`${state}.part`, isWanted ? 'start' : 'stay')
  renameSync(`${state}.part`, state)
}

function writeStatus(status) {
  if (options.includes('--updated')) writeFileSync(join(dirname(file), 'install-status.txt'), status)
}

function isRunning() {
  try {
    // An ended process stays in the list of processes as a zombie until its launcher has read its exit code.
    if (process.platform === 'linux') return !readFileSync(`/proc/${program}/stat`, 'utf8').includes(') Z')
    return process.kill(program, 0)
  } catch {
    return false
  }
}
