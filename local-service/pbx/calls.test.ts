import { SessionState } from 'sip.js'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { type LocalService, startLocalService } from '../service'
import { hears, TestPhone, until } from './test-phone'

let service: LocalService
let phones: TestPhone[]

beforeEach(async () => {
  service = await startLocalService({ pbxHost: '127.0.0.21' })
  phones = []
})
afterEach(async () => {
  await Promise.all(phones.map(phone => phone.stop()))
  await service.stop()
})

async function register(username: string, hertz = 0): Promise<TestPhone> {
  const phone = await TestPhone.connect(service, username, hertz)
  phones.push(phone)
  expect(await phone.register()).toBe('Registered')
  return phone
}

it('connects two people, who read each other’s names and hear each other', async () => {
  const anna = await register('anna', 500)
  const jose = await register('jose', 800)
  const { session, status } = anna.call('1002')
  const invitation = await jose.pickUp()
  expect(await status).toBe(200)
  expect(invitation.remoteIdentity).toMatchObject({ displayName: 'Anna Peeters', uri: { user: '1001' } })
  await until(() => hears(session, 800) && hears(invitation, 500))
  expect(hears(session, 500)).toBe(false)
  await invitation.bye()
  await until(() => session.state === SessionState.Terminated)
})
