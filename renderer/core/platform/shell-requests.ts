// Requests to the desktop shell with a short timeout.
import { getShellBridge } from './platform'

const LONGEST_WAIT_MS = 2000

/**
 * Returns whether telemetry is disabled for this installation. Defaults to false if the shell doesn't respond in time.
 */
export async function isTelemetryDisabled(): Promise<boolean> {
  return (await answerInTime(getShellBridge()?.invoke('is-telemetry-disabled'))) === true
}

/** Returns the release channel of the desktop app, or undefined in a browser. */
export function findReleaseChannel(): Promise<string | undefined> {
  return answerInTime(getShellBridge()?.channels.getCurrentChannel())
}

async function answerInTime<Answer>(answer: Promise<Answer> | undefined): Promise<Answer | undefined> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const tooLate = new Promise<undefined>(resolve => {
    timer = setTimeout(() => resolve(undefined), LONGEST_WAIT_MS)
  })
  try {
    return await Promise.race([answer, tooLate])
  } catch {
    return undefined
  } finally {
    clearTimeout(timer)
  }
}
