import { afterEach, beforeEach, describe, expect, it } from 'vitest'
import { type LocalService, startLocalService } from './service'

let service: LocalService

beforeEach(async () => {
  service = await startLocalService()
})
afterEach(() => service.stop())

const send = (path: string, token?: string, body?: object) =>
  fetch(`${service.apiUrl}${path}`, {
    method: body ? 'POST' : 'GET',
    headers: { ...(token && { Authorization: `Bearer ${token}` }), 'Content-Type': 'application/json' },
    ...(body && { body: JSON.stringify(body) }),
  })

describe('signing in', () => {
  it('exchanges a password for tokens, and a refresh token for new ones, once', async () => {
    const { username, password } = service.people.find('jose')
    const first = await (await send('/api/token/', undefined, { username, password })).json()
    expect(JSON.parse(Buffer.from(first.access.split('.')[1], 'base64url').toString())).toMatchObject({
      'custom:user_id': 2,
      first_name: 'José',
    })
    const second = await send('/api/token/refresh/', undefined, { refresh: first.refresh })
    expect((await send('/pbxes/?limit=1', (await second.json()).access)).status).toBe(200)
    expect((await send('/api/token/refresh/', undefined, { refresh: first.refresh })).status).toBe(401)
  })
})
