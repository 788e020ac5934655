import { randomUUID } from 'node:crypto'
import { appendFile, mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { LocalService } from '../local-service/service'
import { signInWithWebPhone } from '../stage/signed-in-page'
import { expect, type InstallAndStart, test } from './desktop-fixtures'

test.use({ hasPbx: true })

const HOLD_TONE = 330

/** Starts the desktop app with a headset, and returns functions to press its buttons and read its state. */
async function startWithHeadset(install: InstallAndStart, service: LocalService, hasCallWaiting = true) {
  const headset = await mkdtemp(join(tmpdir(), 'headset-'))
  const args = ['--ignore-certificate-errors', '--use-fake-device-for-media-stream']
  const app = await install({ page: 'built', args, headset })
  const main = await app.page()
  await signInWithWebPhone(main, service, 'anna', { webPhone: { hasCallWaiting } })
  await expect(main.getByRole('heading', { name: 'Calls' })).toBeFocused()
  const getRequestMethods = () => service.pbx.requests.map(({ method }) => method)
  await expect.poll(getRequestMethods, { timeout: 30_000 }).toContain('SUBSCRIBE')

  const press = (event: string, ...values: number[]) =>
    appendFile(join(headset, 'pressed'), `${JSON.stringify([event, ...values])}\n`)
  const readCommands = async (): Promise<[string, number][]> => {
    const text = await readFile(join(headset, 'told'), 'utf8').catch(() => '')
    return text.split('\n').flatMap(line => (line ? [JSON.parse(line)] : []))
  }
  const getLastCallCommand = async () =>
    (await readCommands()).findLast(([name]) => name.endsWith('CallAsync'))
  const expectCommand = (name: string) =>
    expect.poll(async () => (await getLastCallCommand())?.[0]).toBe(name)
  const disconnectHeadset = () => rm(headset, { recursive: true })
  return {
    app,
    main,
    press,
    getLastCallCommand,
    expectCommand,
    disconnectHeadset,
  }
}

test('a call is answered, held and resumed with the headset, which stops ringing when the caller hangs up', async ({
  install,
  service,
}) => {
  const { app, press, getLastCallCommand, expectCommand, disconnectHeadset } = await startWithHeadset(
    install,
    service,
  )
  const caller = service.pbx.getExternalPhone('+12025550101', 'Maria Lopez')
  const response = caller.call('anna')
  await expectCommand('incomingCallAsync')
  const [, id = 0] = (await getLastCallCommand()) ?? []
  await press('callAction', id, 1)
  expect(await response).toBe(200)
  await press('callAction', id, 3)
  await expect.poll(() => caller.hears(HOLD_TONE)).toBe(true)
  await expectCommand('holdCallAsync')
  await press('callAction', id, 4)
  await expect.poll(() => caller.hears(HOLD_TONE)).toBe(false)
  await expectCommand('resumeCallAsync')

  // The digits of a PIN must not be logged. The last button is no digit, so its code is logged.
  for (const digit of [15, 18, 21, 23, 2]) await press('btnPress', digit, 1)
  const readLog = () => [...service.cloudLog.streams.values()].flat().join('\n')
  await expect.poll(readLog, { timeout: 30_000 }).toContain('btnType: 2,')
  expect(readLog()).toContain('btnType: a digit')
  expect(readLog() + app.output).not.toMatch(/btnType: (15|18|21|23)/)
  caller.hangUp()
  await expectCommand('terminateCallAsync')

  void caller.call('anna')
  await expectCommand('incomingCallAsync')
  caller.hangUp()
  await expectCommand('terminateCallAsync')
  await disconnectHeadset()
})

test('each call keeps its own card when a headset, an outgoing call and a desk phone are used together', async ({
  install,
  service,
}) => {
  const { app, main, press, getLastCallCommand, expectCommand, disconnectHeadset } = await startWithHeadset(
    install,
    service,
    false,
  )
  const popup = await app.page('/popup')
  const colleague = service.pbx.getExternalPhone('2025550102', 'Omar')
  colleague.behavior = 'ring'
  const cards = main.getByRole('region', { name: 'Active Call' }).getByRole('listitem')
  await main.getByRole('button', { name: 'Web Phone' }).click()
  await expect(main.getByRole('textbox', { name: 'Phone number to call' })).toBeVisible()
  await main.keyboard.type('2025550102')
  await main.keyboard.press('Enter')
  await expect(cards).toContainText([/Ringing.*0102/])

  const patient = service.pbx.getExternalPhone('+12025550101', 'Maria Lopez')
  const response = patient.call('anna')
  await expectCommand('incomingCallAsync')
  const [, id = 0] = (await getLastCallCommand()) ?? []
  await press('callAction', id, 1)
  expect(await response).toBe(200)
  // The call to the colleague has ended. Otherwise he would answer and hear only hold music.
  await expect(cards).toContainText([/Connected.*0101/])

  // The third call rings on both phones, and the user answers it on the desk phone.
  for (const order of ['frame first', 'phone first']) {
    const uuid = randomUUID()
    const desk = service.realtime.ring('anna', { uuid, name: 'Ines', from: '+12025550103' })
    const third = service.pbx.getExternalPhone('+12025550103', 'Ines')
    void third.call('anna', { uuid })
    await expect(cards).toContainText([/0101/, /Ringing.*0103/])
    await expect(cards.nth(1).getByRole('button', { name: 'End Call' })).toBeVisible()
    const answerSteps = [() => desk.answer(), () => third.hangUp()]
    for (const step of order === 'frame first' ? answerSteps : answerSteps.toReversed()) {
      step()
      await main.waitForTimeout(200)
    }
    await expect(cards).toContainText([/0101/, /On desk phone.*0103/])
    await expect(popup.getByRole('button', { name: /^Ines/ })).toBeVisible()
    desk.hangUp()
    await expect(cards).toHaveCount(1)
  }
  await disconnectHeadset()
})
