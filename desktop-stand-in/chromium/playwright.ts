// Lets Playwright drive the pages of a running program, and leaves windows and pages as the program has them.
import type { Browser, ConnectOverCDPTransport } from 'playwright-core'
import { WebSocket } from 'ws'

interface Message {
  id?: number
  sessionId?: string
  method?: string
  params?: { sessionId?: string; type?: string }
}

export async function connectPlaywright(address: string): Promise<Browser> {
  const { chromium } = await import('playwright-core')
  // Playwright has to finish with one message before the next one comes.
  const socket = new WebSocket(address, {
    perMessageDeflate: false,
    maxPayload: 0,
    allowSynchronousEvents: false,
  })
  await new Promise((resolve, reject) => socket.on('open', resolve).on('error', reject))

  const pages = new Set<string>()
  /** Orders that would take a matter out of the program's hands. */
  const isForProgram = ({ sessionId = '', method }: Message) =>
    // Every page would believe that it is on screen and has the focus.
    method === 'Emulation.setFocusEmulationEnabled' ||
    // A new window would run before the program has said whether there may be one.
    (method === 'Runtime.runIfWaitingForDebugger' && pages.has(sessionId))

  const transport: ConnectOverCDPTransport = {
    send: (message: Message) => {
      const { id, sessionId, method, params } = message
      if (isForProgram(message)) {
        queueMicrotask(() => transport.onmessage?.({ id, sessionId, result: {} }))
        return
      }
      const attachesToPages = method === 'Target.setAutoAttach' && !sessionId
      const changed = attachesToPages && { params: { ...params, waitForDebuggerOnStart: false } }
      socket.send(JSON.stringify({ ...message, ...changed }))
    },
    close: () => socket.close(),
  }
  socket.on('message', text => {
    const message: Message = JSON.parse(String(text))
    const { method, sessionId, params } = message
    // The program decides whether a page may be left.
    if (method === 'Page.javascriptDialogOpening' && params?.type === 'beforeunload') return
    if (method === 'Target.attachedToTarget' && !sessionId) pages.add(params?.sessionId ?? '')
    transport.onmessage?.(message)
  })
  socket.on('close', () => transport.onclose?.())
  return chromium.connectOverCDP(transport, { noDefaults: true })
}
