// Questions to the desktop shell that nobody waits long for.
import { getBridge } from './platform'

const LONGEST_WAIT_MS = 2000

/** Whether this installation was told to report nothing. Without a clear yes in time it reports. */
export async function isTelemetryDisabled(): Promise<boolean> {
  return (await answerInTime(getBridge()?.invoke('is-telemetry-disabled'))) === true
}

/** The release channel of the desktop app; nothing in a browser. */
export function findReleaseChannel(): Promise<string | undefined> {
  return answerInTime(getBridge()?.channels.getCurrentChannel())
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
