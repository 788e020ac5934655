import { useEffect } from 'react'
import { hearShell } from '@/core/desktop/shell-link'
import { Logger } from '@/core/logging/logger'

const logger = new Logger('DesktopShell')

/** Writes what the desktop shell logs into the page's own log, which travels on. */
export function useShellLog(): void {
  useEffect(() => hearShell('shell-log', line => logger.info(line)), [])
}
