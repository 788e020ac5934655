import { type ChildProcess, spawn } from 'node:child_process'
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { PartnerLock } from './partner-lock'

let folder = ''
let file = ''
let holder: ChildProcess | undefined

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  folder = mkdtempSync(join(tmpdir(), 'lock-'))
  file = join(folder, 'acme.lock')
})
afterEach(() => {
  holder?.kill('SIGKILL')
  rmSync(folder, { recursive: true })
})

const hold = (command: string, ...options: string[]) => {
  holder = spawn(command, options, { stdio: 'ignore' })
  writeFileSync(file, `${holder.pid}\n`)
}

it.each([
  ['nobody', () => {}, true],
  ['what is no process', () => writeFileSync(file, 'twelve'), true],
  ['a process that is gone', () => writeFileSync(file, '4194303'), true],
  ['another program with the old id', () => hold('sleep', '60'), true],
  ['this program', () => hold(process.execPath, '-e', 'setTimeout(() => {}, 60000)'), false],
])('held by %s', async (_holder, prepare, isFree) => {
  prepare()
  const before = existsSync(file) && readFileSync(file, 'utf8')
  // The new process becomes its program a moment after it got its id.
  await vi.waitFor(async () => expect(await new PartnerLock(file, 'acme', 0).take()).toBe(isFree))
  expect(readFileSync(file, 'utf8')).toBe(isFree ? String(process.pid) : before)
})

it('is free once an instance that is quitting has gone', async () => {
  hold(process.execPath, '-e', 'setTimeout(() => {}, 60000)')
  await pause(500)
  const taking = new PartnerLock(file, 'acme').take()
  await pause(300)
  expect(readFileSync(file, 'utf8')).not.toBe(String(process.pid))
  holder?.kill()
  expect(await taking).toBe(true)
})

it('is refused where it cannot be written, and gone after its release', async () => {
  expect(await new PartnerLock(join(folder, 'missing/acme.lock'), 'acme').take()).toBe(false)
  const lock = new PartnerLock(file, 'acme')
  await lock.take()
  lock.release()
  expect(existsSync(file)).toBe(false)
  lock.release()
})
