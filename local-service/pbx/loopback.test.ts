/*
 * Occupies a port with one server and checks what a second one gets from `listenOnLoopback`: a
 * wait if its own address is missing, an error if that address exists but its port is taken.
 */
import { once } from 'node:events'
import { type AddressInfo, createServer } from 'node:net'
import { setTimeout as pause } from 'node:timers/promises'
import { expect, it } from 'vitest'
import { listenOnLoopback } from './loopback'

/** An address that no machine has. */
const MISSING_ADDRESS = '198.51.100.1'

it('waits for the port on a machine that has only one loopback address', async () => {
  const [first, second] = [createServer(), createServer()]
  await once(first.listen(0, '127.0.0.1'), 'listening')
  const { port } = first.address() as AddressInfo
  const listening = listenOnLoopback(second, port, MISSING_ADDRESS)
  // Retries come 50 ms apart, so this pause leaves room for several of them to fail while the
  // first server still holds the port.
  await pause(200)
  expect(second.listening).toBe(false)
  first.close()
  expect(await listening).toBe('127.0.0.1')
  expect(second.address()).toMatchObject({ address: '127.0.0.1', port })
  second.close()
})

it('reports at once that the port of an address is in use', async () => {
  const [first, second] = [createServer(), createServer()]
  await once(first.listen(0, '127.0.0.1'), 'listening')
  const { port } = first.address() as AddressInfo
  await expect(listenOnLoopback(second, port, '127.0.0.1')).rejects.toThrow('EADDRINUSE')
  first.close()
})
