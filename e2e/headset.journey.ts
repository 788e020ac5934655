import { appendFile, mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { signInWithPhone } from '../stage/signed-in-page'
import { expect, test } from './desktop-fixtures'

test.use({ hasPbx: true })

const HOLD_TONE = 330

test('a call is taken, held and taken up again on the headset, which falls silent in time', async ({
  install,
  service,
}) => {
  const headset = await mkdtemp(join(tmpdir(), 'headset-'))
  const args = ['--ignore-certificate-errors', '--use-fake-device-for-media-stream']
  const app = await install({ page: 'built', args, headset })
  const main = await app.page()
  await signInWithPhone(main, service, 'anna')
  await expect(main.getByRole('heading', { name: 'Calls' })).toBeFocused()
  const news = () => service.pbx.requests.map(({ method }) => method)
  await expect.poll(news, { timeout: 30_000 }).toContain('SUBSCRIBE')

  const press = (event: string, ...values: number[]) =>
    appendFile(join(headset, 'pressed'), `${JSON.stringify([event, ...values])}\n`)
  const readTold = async (): Promise<[string, number][]> => {
    const text = await readFile(join(headset, 'told'), 'utf8').catch(() => '')
    return text.split('\n').flatMap(line => (line ? [JSON.parse(line)] : []))
  }
  const lastTold = async () => (await readTold()).findLast(([name]) => name.endsWith('CallAsync'))
  const expectTold = (name: string) => expect.poll(async () => (await lastTold())?.[0]).toBe(name)

  const caller = service.pbx.outside('+12025550101', 'Maria Lopez')
  const answer = caller.call('anna')
  await expectTold('incomingCallAsync')
  const [, id = 0] = (await lastTold()) ?? []
  await press('callAction', id, 1)
  expect(await answer).toBe(200)
  await press('callAction', id, 3)
  await expect.poll(() => caller.hears(HOLD_TONE)).toBe(true)
  await expectTold('holdCallAsync')
  await press('callAction', id, 4)
  await expect.poll(() => caller.hears(HOLD_TONE)).toBe(false)
  await expectTold('resumeCallAsync')

  // A PIN, and then a button that is none of its digits.
  for (const digit of [15, 18, 21, 23, 2]) await press('btnPress', digit, 1)
  const readLog = () => [...service.cloudLog.streams.values()].flat().join('\n')
  await expect.poll(readLog, { timeout: 30_000 }).toContain('btnType: 2,')
  expect(readLog()).toContain('btnType: a digit')
  expect(readLog() + app.output).not.toMatch(/btnType: (15|18|21|23)/)
  caller.hangUp()
  await expectTold('terminateCallAsync')

  void caller.call('anna')
  await expectTold('incomingCallAsync')
  caller.hangUp()
  await expectTold('terminateCallAsync')
  await rm(headset, { recursive: true })
})
