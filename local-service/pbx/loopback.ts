// All PBXs use the same port, so those that run at the same time need different addresses.
import { once } from 'node:events'
import type { Server } from 'node:net'
import { setTimeout as pause } from 'node:timers/promises'

/** Returns a random loopback address. */
export function getRandomLoopbackAddress(): string {
  const part = () => 1 + Math.floor(Math.random() * 254)
  return `127.${part()}.${part()}.${part()}`
}

/**
 * Starts the server on this loopback address, and returns its address. A Mac has none but 127.0.0.1: there, the server
 * waits until no other one uses the port.
 */
export async function listenOnLoopback(server: Server, port: number, address: string): Promise<string> {
  try {
    await once(server.listen(port, address), 'listening')
    return address
  } catch (error) {
    if (!hasCode(error, 'EADDRNOTAVAIL')) throw error
  }
  const onlyAddress = '127.0.0.1'
  for (;;) {
    try {
      await once(server.listen(port, onlyAddress), 'listening')
      return onlyAddress
    } catch (error) {
      if (!hasCode(error, 'EADDRINUSE')) throw error
    }
    await pause(50)
  }
}

function hasCode(error: unknown, code: string): boolean {
  return error instanceof Error && 'code' in error && error.code === code
}
