// Lets Playwright control the pages of a running program without changing their windows.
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
  // Playwright must handle one message completely before it receives the next one.
  const socket = new WebSocket(address, {
    perMessageDeflate: false,
    maxPayload: 0,
    allowSynchronousEvents: false,
  })
  await new Promise((resolve, reject) => socket.on('open', resolve).on('error', reject))

  const pages = new Set<string>()
  /** Returns whether the command would override a decision of the program. */
  const overridesProgram = ({ sessionId = '', method }: Message) =>
    // This would make every page visible and focused.
    method === 'Emulation.setFocusEmulationEnabled' ||
    // This would run a new window before the program has allowed it.
    (method === 'Runtime.runIfWaitingForDebugger' && pages.has(sessionId))

  const transport: ConnectOverCDPTransport = {
    send: (message: Message) => {
      const { id, sessionId, method, params } = message
      if (overridesProgram(message)) {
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
    // The program decides whether to leave the page.
    if (method === 'Page.javascriptDialogOpening' && params?.type === 'beforeunload') return
    if (method === 'Target.attachedToTarget' && !sessionId) pages.add(params?.sessionId ?? '')
    transport.onmessage?.(message)
  })
  socket.on('close', () => transport.onclose?.())
  return chromium.connectOverCDP(transport, { noDefaults: true })
}
