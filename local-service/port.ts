/*
 * Runs an HTTP server on the loopback address and hands its requests and upgrades to callbacks,
 * along with the parsed address. It tracks open sockets so that closing doesn't wait for clients.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { Socket } from 'node:net'
import type { Duplex } from 'node:stream'

type Answer = (request: IncomingMessage, response: ServerResponse, address: URL) => Promise<void>
type Upgrade = (request: IncomingMessage, socket: Duplex, head: Buffer, address: URL) => void

interface Port {
  number: number
  serve: (answer: Answer) => void
  /** Lets requests become connections of another kind. */
  upgrade: (accept: Upgrade) => void
  /** Ends every connection, those of running requests included. */
  close: () => Promise<void>
}

/** Opens a port that only this machine reaches; 0 takes a free one. */
export async function openPort(wanted: number): Promise<Port> {
  const server = createServer()
  const sockets = new Set<Socket>()
  server.on('connection', socket => {
    sockets.add(socket)
    socket.on('close', () => sockets.delete(socket))
  })
  await new Promise<void>((resolve, reject) => {
    // Without this, a port already in use would leave the promise pending or end the process.
    server.once('error', reject)
    server.listen(wanted, '127.0.0.1', resolve)
  })
  const bound = server.address()
  // If 0 was wanted, this is the port that the system chose.
  const number = typeof bound === 'object' && bound ? bound.port : wanted

  const findAddress = (request: IncomingMessage) => new URL(`http://127.0.0.1:${number}${request.url}`)

  async function handle(answer: Answer, request: IncomingMessage, response: ServerResponse): Promise<void> {
    try {
      await answer(request, response, findAddress(request))
    } catch (error) {
      // Nobody is left to receive an answer, for example after `close` has destroyed the socket.
      if (request.socket.destroyed) return
      console.error(`${request.method} ${request.url}`, error)
      // Headers can't be sent twice, so an answer that has already begun is just ended.
      if (!response.headersSent) response.writeHead(500)
      response.end()
    }
  }

  return {
    number,
    serve: answer => {
      server.on('request', (request, response) => void handle(answer, request, response))
    },
    upgrade: accept => {
      server.on('upgrade', (request, socket, head) => accept(request, socket, head, findAddress(request)))
    },
    close: () =>
      new Promise(resolve => {
        // Stops accepting first; the callback runs once the sockets destroyed below are gone.
        server.close(() => resolve())
        for (const socket of sockets) socket.destroy()
      }),
  }
}
