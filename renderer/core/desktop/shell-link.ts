// The page's end of the line to the desktop shell. In a browser nobody is at the other end.
import { noop } from '@/core/page/noop'
import { getBridge } from '@/core/platform/platform'
import { createUserLogger } from '@/core/session/use-logger'
import type { ShellNotice, ShellValues } from '../../../bridge/all-messages'

const logger = createUserLogger('DesktopIPC')

/**
 * Hears this notice, in place of whoever heard it before, until the result is called: the shell's side knows a
 * listener by nothing else. One that fails is logged with `failure`, and the next notice is heard all the same.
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
      warn(failure, error)
    }
  }
  return getBridge()?.receive(name, hear) ?? noop
}

/** The answer to a request; null when there is none, which is logged with `failure`. */
export async function takeShellAnswer<Answer>(
  answer: Promise<Answer> | undefined,
  failure: string,
): Promise<Answer | null> {
  try {
    return (await answer) ?? null
  } catch (error) {
    warn(failure, error)
    return null
  }
}

function warn(message: string, error: unknown): void {
  logger.warn(message, { errorName: error instanceof Error ? error.name : typeof error })
}
