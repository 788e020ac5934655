import { expect, it } from 'vitest'
import type { ApiTransport } from '../http/transport'
import { type ApiFamilies, createApiFamilies } from './api-families'
import { DirectionFilter } from './list-filters'
import { createPathTemplateClient } from './path-template-client'

/** Responds to every request with the same status and records the requests. */
function createMockTransport(status = 200) {
  const requests: unknown[][] = []
  const createMethod = (method: string) => async (path: string, content?: unknown, options?: unknown) => {
    requests.push([method, path, content, options])
    return status === 200
      ? { ok: true as const, data: [], status, headers: null }
      : { ok: false as const, data: null, status, problem: 'UNKNOWN_ERROR' as const }
  }
  const transport = {
    get: createMethod('GET'),
    post: createMethod('POST'),
    put: createMethod('PUT'),
    patch: createMethod('PATCH'),
    delete: createMethod('DELETE'),
  } as unknown as ApiTransport
  return { transport, requests }
}

const signal = new AbortController().signal

it.each<[string, (api: ApiFamilies) => unknown, unknown[]]>([
  [
    'special characters in a search are encoded',
    api => api.pbxes.getUserPbxList({ search: 'Smith & Sons #2 +1=?', limit: 25 }),
    ['GET', '/app/v1/pbxes/?search=Smith%20%26%20Sons%20%232%20%2B1%3D%3F&limit=25'],
  ],
  [
    'a query without values adds nothing to the path',
    api => api.devices.getDevices({ pbx_id: 7, search: undefined }),
    ['GET', '/app/v1/pbxes/7/devices/'],
  ],
  [
    'lists are joined by commas, dates are sent in UTC',
    api =>
      api.reporting.getCallVolumeMetrics(
        { startDate: new Date(0), endDate: '2026-01-02', pbxIds: [1, 2], phoneNumbers: [] },
        { signal },
      ),
    [
      'GET',
      '/app/v1/reporting/metrics/call-volume/?start=1970-01-01T00%3A00%3A00.000Z&end=2026-01-02&pbxes=1,2',
      undefined,
      { signal },
    ],
  ],
  [
    'voicemail rates are requested without a granularity',
    api =>
      api.reporting.getVoicemailRateTimeseries({
        startDate: 'a',
        endDate: 'b',
        timezone: 'UTC',
        granularity: 'day',
      }),
    ['GET', '/app/v1/reporting/timeseries/voicemail-rate/?start=a&end=b&tz=UTC'],
  ],
  [
    'ids fill the path in order and precede the body',
    api => api.extensions.updateExtension(42, { name: 'Everyone' }, { signal }),
    ['PATCH', '/app/v1/extensions/42/', { name: 'Everyone' }, { signal }],
  ],
  [
    'extensions of several users repeat the parameter',
    api => api.extensions.getExtensions({ pbx_id: 7, assigned_user_id: [3, 7], location_id: [] }),
    ['GET', '/app/v1/extensions/?pbx_id=7&assigned_user_id=3&assigned_user_id=7'],
  ],
  [
    'actions on an extension send an empty body',
    api => api.extensions.resetSipSecret(7, 42),
    ['PUT', '/app/v1/pbxes/7/extension-lines/42/reset-sip-secret/', {}],
  ],
  [
    'an id with slashes and dots cannot change the path',
    api => api.auth.getSecureFaxStatus('../users/1?x'),
    ['GET', '/v1/secure-faxes/..%2Fusers%2F1%3Fx/'],
  ],
  [
    'options follow the ids if there is no query or body',
    api => api.calls.getCall(5, { signal }),
    ['GET', '/calls/5/', undefined, { signal }],
  ],
  [
    'a thread list sends the group under both parameter names',
    api => api.messaging.getMessageThreads({ pbxId: 7, groupId: 3 }),
    [
      'GET',
      '/message-threads/?ordering=-last_message%2C-id&limit=25&offset=0&pbx_id=7&group_id=3&message_group_id=3',
    ],
  ],
  [
    'faxes of both directions are requested without a direction',
    api => api.faxes.getFaxList({ pbxId: 7, direction: DirectionFilter.ALL }),
    ['GET', '/faxes/?ordering=-id&pbx_id=7&limit=50'],
  ],
  [
    'personal snippets belong to no PBX',
    api => api.messaging.getSnippets({ pbxId: null, offset: 0 }),
    ['GET', '/message-snippets/?ordering=-id&scope=user&offset=0'],
  ],
  [
    'the number of a dial plan is sent as a number',
    api => api.extensions.createExtensionDialPlan({ pbx_id: 7, name: 'Door', number: '0123' }),
    [
      'POST',
      '/app/v1/pbxes/7/extensions/',
      { name: 'Door', number: 123, type: 'ExtensionDialPlan', omit_from_directory: 0 },
    ],
  ],
  [
    'a phone number is requested without diagnostics by default',
    api => api.phoneNumbers.getPhoneNumber(9),
    ['GET', '/app/v1/phone-numbers/9/?deleted=true'],
  ],
  [
    'the switchboard client deletes with options but without a query',
    api => api.switchboard.delete('/app/v1/x/1/', { signal }),
    ['DELETE', '/app/v1/x/1/', undefined, { signal }],
  ],
  [
    'the AI configuration client adds its prefix to paths',
    api => api.aiConfiguration.patch('/agents/1/', { name: 'Ada' }),
    ['PATCH', '/app/v1/ai-configuration/agents/1/', { name: 'Ada' }],
  ],
])('%s', async (_, sendRequest, [method, path, content, options]) => {
  const { transport, requests } = createMockTransport()
  await sendRequest(createApiFamilies(transport))
  expect(requests).toEqual([[method, path, content, options]])
})

it.each([
  [[{ id: 3 }], [{ id: 3, phone_numbers: [], unread_indicator_count: 0 }]],
  [null, []],
])('adds missing fields to the message groups %j', async (data, expected) => {
  const get = async () => ({ ok: true as const, status: 200, data })
  const { messaging } = createApiFamilies({ ...createMockTransport().transport, get } as ApiTransport)
  const response = await messaging.getMessageGroups(7)
  expect(response.ok && response.data.results).toEqual(expected)
})

it('sends faxes and messages as form data', async () => {
  const { transport, requests } = createMockTransport()
  const api = createApiFamilies(transport)
  await api.messaging.postMessage({ threadId: 12, body: '' })
  await api.faxes.sendFax(new FormData(), { signal })
  const [message, fax] = requests
  expect(Object.fromEntries(message?.[2] as FormData)).toEqual({ thread_id: '12' })
  // An upload has no total time limit.
  expect(fax?.[3]).toMatchObject({ timeout: 0 })
})

it.each([
  [200, { connected: true }],
  [403, { connected: false, reason: 'unauthorized' }],
  [500, { connected: false, reason: 'network_error' }],
  [0, { connected: false, reason: 'network_error' }],
])('derives the connection state from status %i', async (status, expected) => {
  expect(await createApiFamilies(createMockTransport(status).transport).auth.verifyConnection()).toEqual(
    expected,
  )
})

it('fills in gateway paths, and throws if a value is missing', async () => {
  const { transport, requests } = createMockTransport()
  const agent = createPathTemplateClient(transport)('/v1/pbxes/{pbx_uuid}/agents/{extension_uuid}')
  await agent({ pbx_uuid: 'a/b', extension_uuid: 'c' }).put({ status: 'Available' })
  expect(requests).toEqual([['PUT', '/v1/pbxes/a%2Fb/agents/c', { status: 'Available' }, undefined]])
  expect(() => agent({ extension_uuid: 'c' })).toThrow('Missing path param: pbx_uuid')
})
