// For tests: gives the page a desktop shell that remembers what it is told, and says what the test wants.
import { vi } from 'vitest'

interface Play {
  /** What it answers to which request. Any other one fails. */
  answers?: Record<string, unknown>
  /** The shared variables. */
  variables?: Record<string, unknown>
}

export function playShell({ answers = {}, variables = {} }: Play = {}) {
  const listeners = new Map<string, Set<(...values: unknown[]) => void>>()
  const listen = (name: string, listener: (...values: unknown[]) => void) => {
    const heard = listeners.get(name) ?? new Set()
    listeners.set(name, heard.add(listener))
    return () => void (heard.delete(listener) && heard.size === 0 && listeners.delete(name))
  }
  const tell = (name: string, ...values: unknown[]) => {
    for (const listener of listeners.get(name) ?? []) listener(...values)
  }
  const sent: unknown[][] = []
  const send = (...message: unknown[]) => void sent.push(message)
  const invoke = async (name: string) => {
    if (name in answers) return answers[name]
    throw new Error(`Nobody answers to ${name}`)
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
      return listen(name, listener)
    },
    sharedVariables: {
      getValue: async (name: string) => variables[name],
      setValue: (name: string, value: unknown) => {
        variables[name] = value
        tell(name, value)
      },
      subscribe: listen,
    },
  })
  return {
    /** The notices of the page, each with its values. */
    sent,
    tell,
    /** The notices and variables that the page listens to now. */
    readHeard: () => [...listeners.keys()],
  }
}
