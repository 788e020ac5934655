// Communication with the desktop shell. In a browser, these functions do nothing.
import { noop } from '@/core/page/noop'
import { getShellBridge } from '@/core/platform/platform'
import { createUserLogger } from '@/core/session/use-logger'
import type { MessageToPageName, MessageToPageValues } from '../../../bridge/all-messages'

const logger = createUserLogger('DesktopIPC')

/**
 * Subscribes to a message of the shell, and returns a function that unsubscribes. Each message has one listener, so
 * this replaces the previous one. If the listener throws, the error is logged with the text `errorMessage`.
 */
export function setShellMessageListener<Name extends MessageToPageName>(
  name: Name,
  listener: (...values: MessageToPageValues<Name>) => unknown,
  errorMessage = `Failed to handle ${name}`,
): () => void {
  const handleMessage = async (...values: MessageToPageValues<Name>) => {
    try {
      await listener(...values)
    } catch (error) {
      warn(errorMessage, error)
    }
  }
  return getShellBridge()?.receive(name, handleMessage) ?? noop
}

/**
 * Waits without a time limit for the response to a request that was sent to the shell. Returns null in a browser and
 * after an error. The error is logged with the text `errorMessage`.
 */
export async function waitForShellResponseOrNull<Response>(
  response: Promise<Response> | undefined,
  errorMessage: string,
): Promise<Response | null> {
  try {
    return (await response) ?? null
  } catch (error) {
    warn(errorMessage, error)
    return null
  }
}

function warn(message: string, error: unknown): void {
  logger.warn(message, { errorName: error instanceof Error ? error.name : typeof error })
}
