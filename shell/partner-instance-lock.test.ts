/*
 * Tests the lock with real files and processes, because its outcome depends on whether the process
 * named in the file still runs and which program it is. Each test gets a fresh temporary folder,
 * and a child process plays the other instance where one is needed.
 */
import { type ChildProcess, spawn } from 'node:child_process'
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { PartnerInstanceLock } from './partner-instance-lock'

let folder = ''
let file = ''
let holder: ChildProcess | undefined

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  folder = mkdtempSync(join(tmpdir(), 'lock-'))
  file = join(folder, 'acme.lock')
})
// Ends the child process, which would otherwise outlive the test until its timer of 60 seconds
// runs out.
afterEach(() => {
  vi.restoreAllMocks()
  holder?.kill('SIGKILL')
  rmSync(folder, { recursive: true })
})

/** Starts another instance of this program, which is Node.js in this test. */
const holdLock = () => {
  // The timer keeps the process alive long enough for the test. `process.execPath` makes it the
  // same program as the test itself.
  holder = spawn(process.execPath, ['-e', 'setTimeout(() => {}, 60000)'], { stdio: 'ignore' })
  // The line break checks that the lock still recognizes an id with white space after it.
  writeFileSync(file, `${holder.pid}\n`)
}

it.each([
  ['no process', () => {}, true],
  ['an invalid process id', () => writeFileSync(file, 'twelve'), true],
  ['a process that has ended', () => writeFileSync(file, '4194303'), true],
  [
    'another program that has received the process id',
    () => {
      // The process must start before the path is mocked, since `holdLock` reads the same property
      // to start it. Afterwards the running Node.js no longer matches the path of this program.
      holdLock()
      vi.spyOn(process, 'execPath', 'get').mockReturnValue('/opt/vantri/vantri')
    },
    true,
  ],
  ['another instance of this program', holdLock, false],
])('a lock that is held by %s', async (_holder, prepare, isFree) => {
  prepare()
  const before = existsSync(file) && readFileSync(file, 'utf8')
  // A new process has its id a moment before it runs its program.
  await vi.waitFor(async () => expect(await new PartnerInstanceLock(file, 'acme', 0).acquire()).toBe(isFree))
  // A lock that was acquired holds the id of this process, and a denied one must leave the
  // holder's file unchanged.
  expect(readFileSync(file, 'utf8')).toBe(isFree ? String(process.pid) : before)
})

it('is acquired as soon as an instance that is quitting has ended', async () => {
  holdLock()
  // Gives the child time to run its program, so that it is recognized as another instance.
  await pause(500)
  const acquisition = new PartnerInstanceLock(file, 'acme').acquire()
  await pause(300)
  // The holder still runs after 300 ms, so the file must not have been taken over yet.
  expect(readFileSync(file, 'utf8')).not.toBe(String(process.pid))
  holder?.kill()
  expect(await acquisition).toBe(true)
})

it('is denied if its file cannot be written, and deleted by its release', async () => {
  // The folder `missing` doesn't exist, so writing fails, which must give false instead of an
  // error.
  expect(await new PartnerInstanceLock(join(folder, 'missing/acme.lock'), 'acme').acquire()).toBe(false)
  const lock = new PartnerInstanceLock(file, 'acme')
  await lock.acquire()
  lock.release()
  expect(existsSync(file)).toBe(false)
  // A second release finds no file and must not throw.
  lock.release()
})
