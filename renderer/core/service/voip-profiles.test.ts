import { expect, it, vi } from 'vitest'
import { createVoipProfileApi } from './voip-profiles'

it('fills in a missing full name from the other name fields', async () => {
  const data = [
    { id: 1, full_name: 'Anna Bell', first_name: 'Anna', name: 'anna' },
    { id: 2, full_name: null, first_name: 'Ben', name: 'ben' },
    { id: 3, first_name: '', name: 'Night assistant' },
    { id: 4 },
  ]
  const send = vi.fn().mockResolvedValue({ ok: true, status: 200, data })
  const api = createVoipProfileApi({ get: send, post: send, put: send, patch: send, delete: send })
  const response = await api.list({ pbx_id: 7 })
  const names = response.ok && response.data.results.map(({ full_name }) => full_name)
  expect(names).toEqual(['Anna Bell', 'Ben', 'Night assistant', ''])
})
