import { afterEach, expect, it } from 'vitest'
import { sameSipCredentials, selectRegistrationServer } from './credentials'

const info = {
  domain: 'pbx.example',
  display_name: 'Anna',
  username: 'u',
  password: 'p',
  registration_servers: ['a', 'b', 'c'].map(sip_host => ({ sip_host, sip_port: 5060 })),
}

afterEach(() => history.replaceState(null, '', '/'))

it('selects the server in the query, the first one if that is invalid, and otherwise a random one', () => {
  const selectServer = (search: string) => {
    history.replaceState(null, '', `/${search}`)
    return selectRegistrationServer(info)
  }
  expect(['?useInstance=2', '?useInstance=7', '?useInstance=x'].map(selectServer)).toEqual(['c', 'a', 'a'])
  expect(new Set(Array.from({ length: 200 }, () => selectServer(''))).size).toBe(3)
  expect(() => selectRegistrationServer({ ...info, registration_servers: [] })).toThrow('No SIP registration')
})

it('detects changed credentials, but ignores the order of the servers', () => {
  const reordered = { ...info, registration_servers: info.registration_servers.toReversed() }
  expect(sameSipCredentials(info, reordered)).toBe(true)
  expect(sameSipCredentials(info, { ...info, password: 'new' })).toBe(false)
})
