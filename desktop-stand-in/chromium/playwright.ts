// Lets Playwright drive the pages of a running program, and leaves the windows as the program has them.
import type { Browser, ConnectOverCDPTransport } from 'playwright-core'
import { WebSocket } from 'ws'

/** Playwright would make every page believe that it is on screen and has the focus. */
const LEFT_OUT = 'Emulation.setFocusEmulationEnabled'

export async function connectPlaywright(address: string): Promise<Browser> {
  const { chromium } = await import('playwright-core')
  // Playwright has to finish with one message before the next one comes.
  const socket = new WebSocket(address, {
    perMessageDeflate: false,
    maxPayload: 0,
    allowSynchronousEvents: false,
  })
  await new Promise((resolve, reject) => socket.on('open', resolve).on('error', reject))
  const transport: ConnectOverCDPTransport = {
    send: message => {
      const { id, sessionId, method } = message as { id: number; sessionId?: string; method: string }
      if (method !== LEFT_OUT) socket.send(JSON.stringify(message))
      else queueMicrotask(() => transport.onmessage?.({ id, sessionId, result: {} }))
    },
    close: () => socket.close(),
  }
  socket.on('message', text => transport.onmessage?.(JSON.parse(String(text))))
  socket.on('close', () => transport.onclose?.())
  return chromium.connectOverCDP(transport, { noDefaults: true })
}
