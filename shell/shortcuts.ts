// Global shortcuts, which also work while another program is focused.
import { globalShortcut } from 'electron'

const registered = new Map<string, () => void>()

/**
 * Registers a shortcut that also works while another program is focused. Returns false if the system rejects it, usually
 * because another program uses it.
 */
export function registerShortcut(accelerator: string, callback: () => void): boolean {
  if (registered.get(accelerator) === callback) return true
  try {
    if (registered.delete(accelerator)) globalShortcut.unregister(accelerator)
    if (globalShortcut.register(accelerator, callback)) {
      registered.set(accelerator, callback)
      console.log(`Registered the global shortcut ${accelerator}`)
      return true
    }
    console.error(`The global shortcut ${accelerator} is taken by another program, or is none`)
  } catch (error) {
    console.error(`Failed to register the global shortcut ${accelerator}:`, error)
  }
  return false
}

export function unregisterShortcut(accelerator: string): void {
  registered.delete(accelerator)
  globalShortcut.unregister(accelerator)
  console.log(`Unregistered the global shortcut ${accelerator}`)
}

export function unregisterAllShortcuts(): void {
  for (const accelerator of registered.keys()) unregisterShortcut(accelerator)
}
