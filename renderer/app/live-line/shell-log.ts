import { useEffect } from 'react'
import { hearShell } from '@/core/desktop/shell-link'
import { hideSecrets, maskDigitRuns } from '@/core/logging/private-data'
import { createUserLogger } from '@/core/session/use-logger'

const logger = createUserLogger('DesktopShell')

/**
 * Writes what the desktop shell logs into the page's own log, which travels on: the links and desk phones that it
 * tells of go without what they open and whom they call.
 */
export function useShellLog(): void {
  useEffect(() => hearShell('shell-log', line => logger.info(maskDigitRuns(hideSecrets(line)))), [])
}
