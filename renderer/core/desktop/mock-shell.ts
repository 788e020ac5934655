// A mock of the desktop shell for tests. It records messages from the page, and sends those of the test.
import { vi } from 'vitest'

interface MockShellOptions {
  /** Responses by the name of the request. Other requests fail. */
  responses?: Record<string, unknown>
  /** The initial values of shared variables. */
  variables?: Record<string, unknown>
}

export function mockShell({ responses = {}, variables = {} }: MockShellOptions = {}) {
  const listeners = new Map<string, Set<(...values: unknown[]) => void>>()
  const subscribe = (name: string, listener: (...values: unknown[]) => void) => {
    const nameListeners = listeners.get(name) ?? new Set()
    listeners.set(name, nameListeners.add(listener))
    return () => void (nameListeners.delete(listener) && nameListeners.size === 0 && listeners.delete(name))
  }
  const sendToPage = (name: string, ...values: unknown[]) => {
    for (const listener of listeners.get(name) ?? []) listener(...values)
  }
  const sent: unknown[][] = []
  const send = (...message: unknown[]) => void sent.push(message)
  const invoke = async (name: string) => {
    if (name in responses) return responses[name]
    throw new Error(`There is no response to ${name}`)
  }
  vi.stubGlobal('vantri', {
    send,
    invoke,
    getPartnerId: async () => null,
    channels: {
      getBuildEnv: () => invoke('channels:get-build-env'),
      getCurrentChannel: () => invoke('channels:get-current'),
      getAvailableChannels: () => invoke('channels:get-available'),
      validateChannel: () => invoke('channels:validate'),
    },
    updates: {
      check: () => send('updates:check'),
      quitAndInstall: () => send('updates:quit-and-install'),
      alertRequired: (alert: object) => send('required-update-alert', alert),
      getInstallPermission: () => invoke('updates:get-install-permission'),
      getRequirement: () => invoke('updates:get-requirement'),
      getLastOutcome: () => invoke('updates:get-last-outcome'),
    },
    receive: (name: string, listener: () => void) => {
      listeners.delete(name)
      return subscribe(name, listener)
    },
    sharedVariables: {
      getValue: async (name: string) => variables[name],
      setValue: (name: string, value: unknown) => {
        variables[name] = value
        sendToPage(name, value)
      },
      subscribe,
    },
  })
  return {
    /** The messages from the page, each with its values. */
    sent,
    sendToPage,
    /** Returns the names of the messages and variables that the page is subscribed to. */
    getSubscribedNames: () => [...listeners.keys()],
  }
}
