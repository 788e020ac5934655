// Reads the tester settings from a file in the data folder.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'

export interface TesterSettings {
  disableTelemetry?: boolean
  /** Replaces the address of the update bucket. */
  updateFeedUrl?: string
  channelsConfigUrl?: string
}

export function readTesterSettingsFile(dataFolder: string): TesterSettings {
  try {
    const settings = Object(JSON.parse(readFileSync(join(dataFolder, 'e2e-config.json'), 'utf8')))
    const { disableTelemetry, updateFeedUrl, channelsConfigUrl } = settings
    return {
      disableTelemetry: disableTelemetry === true,
      ...filterLoopbackAddresses({ updateFeedUrl, channelsConfigUrl }),
    }
  } catch {
    return {}
  }
}

/** Keeps only loopback addresses, so this file can't make the app install updates from another server. */
function filterLoopbackAddresses(addresses: Record<string, unknown>): Record<string, string> {
  const accepted: Record<string, string> = {}
  for (const [name, address] of Object.entries(addresses)) {
    if (isLoopbackAddress(address)) accepted[name] = address
    else if (address) console.warn(`Ignoring ${name} that is not loopback http: ${address}`)
  }
  return accepted
}

function isLoopbackAddress(address: unknown): address is string {
  if (typeof address !== 'string' || !URL.canParse(address)) return false
  const { protocol, hostname } = new URL(address)
  return protocol === 'http:' && ['127.0.0.1', 'localhost', '[::1]'].includes(hostname)
}
