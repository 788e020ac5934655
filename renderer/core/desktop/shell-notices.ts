// What the desktop shell tells this page. In a browser nobody does.
import { Logger } from '@/core/logging/logger'
import { noop } from '@/core/page/noop'
import { getBridge } from '@/core/platform/platform'
import type { ShellNotice, ShellValues } from '../../../shell/bridge/contract'

const logger = new Logger('DesktopIPC')

/**
 * Hears this notice, in place of whoever heard it before, until the result is called. The shell's side knows a
 * listener only by that result. One that fails is logged with `failure`, and the next notice is heard all the same.
 */
export function hearShell<Name extends ShellNotice>(
  name: Name,
  listener: (...values: ShellValues<Name>) => unknown,
  failure = `Failed to handle ${name}`,
): () => void {
  const hear = async (...values: ShellValues<Name>) => {
    try {
      await listener(...values)
    } catch (error) {
      logShellFailure(failure, error)
    }
  }
  return getBridge()?.receive(name, hear) ?? noop
}

export function logShellFailure(message: string, error: unknown): void {
  logger.warn(message, { errorName: error instanceof Error ? error.name : typeof error })
}
