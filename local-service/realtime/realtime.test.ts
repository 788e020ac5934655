import { afterEach, beforeEach, expect, it } from 'vitest'
import { WebSocket } from 'ws'
import messageGroups from '../records/message-groups'
import { type LocalService, startLocalService } from '../service'

let service: LocalService

beforeEach(async () => {
  service = await startLocalService()
})
afterEach(() => service.stop())

/** Connects a page of this user, and collects the events that it receives. */
function connect(username: string, query: string) {
  const { access } = service.accounts.signIn(username)
  const address = `${service.apiUrl.replace('http', 'ws')}/realtime?token=${access}&${query}`
  const socket = new WebSocket(address)
  const receivedEvents: string[] = []
  socket.on('message', data => {
    const { eventType, eventId } = JSON.parse(String(data))
    receivedEvents.push(eventId ? `${eventId} ${eventType}` : eventType)
  })
  const end = new Promise<string | number>(resolve => {
    socket.on('unexpected-response', (_request, response) => resolve(`refused ${response.statusCode}`))
    socket.on('close', resolve)
    socket.on('error', () => {})
  })
  const opened = new Promise(resolve => socket.on('open', resolve))
  return { socket, receivedEvents, end, opened }
}

it('sends events to all pages of a PBX, and missed ones after a reconnect', async () => {
  const firstPage = connect('anna', 'pbxScope=7')
  const otherPbx = connect('jose', 'pbxScope=8,uuid')
  await Promise.all([firstPage.opened, otherPbx.opened])
  service.get(messageGroups).receiveText({ text: 'Hello' })
  const call = service.realtime.ring('anna')
  await expect
    .poll(() => firstPage.receivedEvents)
    .toEqual(['1 MessageReceived', '2 ThreadUpdated', '3 LINE_EXTENSION_RINGING', 'PING'])
  service.realtime.interruptConnections()
  expect(await firstPage.end).toBe(1006)
  call.hangUp()
  const secondPage = connect('anna', 'pbxScope=7&lastEventId=2')
  await expect
    .poll(() => secondPage.receivedEvents)
    .toEqual(['3 LINE_EXTENSION_RINGING', '4 LINE_EXTENSION_HANGUP', 'PING'])
  await expect.poll(() => otherPbx.receivedEvents).toEqual(['PING'])
})

it('rejects connections to other PBXs, and all connections on request', async () => {
  expect(await connect('anna', 'pbxScope=9').end).toBe('refused 403')
  service.realtime.rejectConnections()
  expect(await connect('anna', 'pbxScope=7').end).toBe('refused 503')
  await connect('anna', 'pbxScope=7').opened
})

it('closes a connection when its token expires', async () => {
  service.accounts.accessTokenSeconds = 600
  const page = connect('anna', 'pbxScope=7')
  await page.opened
  service.faults.clockSkewMs = 600_000
  expect(await page.end).toBe(1006)
})

it('closes a connection after an invalid message, and accepts new ones', async () => {
  const page = connect('anna', 'pbxScope=7')
  await page.opened
  page.socket.send('no JSON')
  expect(await page.end).toBe(1007)
  await connect('anna', 'pbxScope=7').opened
})
