// Requests to the desktop shell with a short timeout.
import { getShellBridge } from './platform'

const TIMEOUT_MS = 2000

/**
 * Returns whether telemetry is disabled for this installation. Defaults to false if the shell doesn't respond in time.
 */
export async function isTelemetryDisabled(): Promise<boolean> {
  return (await withTimeout(getShellBridge()?.invoke('is-telemetry-disabled'))) === true
}

/**
 * Returns the release channel from which the desktop app gets its updates. Undefined in a browser or if the shell
 * doesn't respond in time.
 */
export function findReleaseChannel(): Promise<string | undefined> {
  return withTimeout(getShellBridge()?.channels.getCurrentChannel())
}

async function withTimeout<Response>(response: Promise<Response> | undefined): Promise<Response | undefined> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const timeout = new Promise<undefined>(resolve => {
    timer = setTimeout(() => resolve(undefined), TIMEOUT_MS)
  })
  try {
    return await Promise.race([response, timeout])
  } catch {
    return undefined
  } finally {
    clearTimeout(timer)
  }
}
