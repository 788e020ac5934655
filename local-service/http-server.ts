import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { Socket } from 'node:net'
import type { Duplex } from 'node:stream'

type RequestHandler = (request: IncomingMessage, response: ServerResponse, address: URL) => Promise<void>
type UpgradeHandler = (request: IncomingMessage, socket: Duplex, head: Buffer, address: URL) => void

interface Port {
  number: number
  serve: (handler: RequestHandler) => void
  /** Handles upgrade requests, for WebSockets. */
  upgrade: (accept: UpgradeHandler) => void
  /** Closes all connections, including those of pending requests. */
  close: () => Promise<void>
}

/** Starts an HTTP server on the loopback interface. If `requestedPort` is 0, it uses a free port. */
export async function startHttpServer(requestedPort: number): Promise<Port> {
  const server = createServer()
  const sockets = new Set<Socket>()
  server.on('connection', socket => {
    sockets.add(socket)
    socket.on('close', () => sockets.delete(socket))
  })
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject)
    server.listen(requestedPort, '127.0.0.1', resolve)
  })
  const boundAddress = server.address()
  const number = typeof boundAddress === 'object' && boundAddress ? boundAddress.port : requestedPort

  const findAddress = (request: IncomingMessage): URL | undefined => {
    const address = `http://127.0.0.1:${number}${request.url}`
    return URL.canParse(address) ? new URL(address) : undefined
  }

  async function handle(
    handler: RequestHandler,
    request: IncomingMessage,
    response: ServerResponse,
  ): Promise<void> {
    const address = findAddress(request)
    if (!address || !isForThisMachine(request)) {
      response.writeHead(address ? 421 : 400).end()
      return
    }
    try {
      await handler(request, response, address)
    } catch (error) {
      if (request.socket.destroyed) return
      console.error(`${request.method} ${request.url}`, error)
      if (!response.headersSent) response.writeHead(500)
      response.end()
    }
  }

  return {
    number,
    serve: handler => {
      server.on('request', (request, response) => void handle(handler, request, response))
    },
    upgrade: accept => {
      server.on('upgrade', (request, socket, head) => {
        socket.on('error', () => {})
        const address = findAddress(request)
        if (address && isForThisMachine(request)) accept(request, socket, head, address)
        else socket.end(`HTTP/1.1 ${address ? 421 : 400} Refused\r\nConnection: close\r\n\r\n`)
      })
    },
    close: () =>
      new Promise(resolve => {
        server.close(() => resolve())
        for (const socket of sockets) socket.destroy()
      }),
  }
}

/**
 * Returns whether the request has a loopback host name. An external website could make its own host name resolve to
 * this computer, and the browser would then let it read all responses.
 */
function isForThisMachine({ headers }: IncomingMessage): boolean {
  return /^(localhost|127(\.\d{1,3}){3}|\[::1\])(:\d+)?$/i.test(headers.host ?? '')
}
