// Starts the installer of an update on Windows. It needs an administrator's permission, which the user may not have.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'

/**
 * Starts an installer that starts the app again at the end. It terminates the app about a second after its own start.
 * Resolves to false if the user has refused the permission.
 */
export async function startWindowsInstaller(file: string): Promise<boolean> {
  const helper = join(process.resourcesPath, 'elevate.exe')
  const options = { detached: true, stdio: 'ignore' } as const
  // The helper ends as soon as the installer has started.
  const [exitCode] = await once(spawn(helper, [file, '--updated', '/S', '--force-run'], options), 'exit')
  return exitCode === 0
}
