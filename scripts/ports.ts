import { once } from 'node:events'
import { createServer } from 'node:net'

/** Returns whether no other program on this machine uses the port. */
export async function isPortFree(port: number): Promise<boolean> {
  const server = createServer()
  try {
    await once(server.listen(port, '127.0.0.1'), 'listening')
  } catch (error) {
    if (!isPortInUseError(error)) throw error
    return false
  }
  await new Promise(resolve => server.close(resolve))
  return true
}

export function isPortInUseError(error: unknown): boolean {
  return error instanceof Error && 'code' in error && error.code === 'EADDRINUSE'
}
