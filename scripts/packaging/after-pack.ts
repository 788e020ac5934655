// Runs after the files of a package were collected, and before they are signed.
import { join } from 'node:path'
import type { AfterPackContext } from 'app-builder-lib'
import { embedWindowsManifest } from './embed-manifest'
import { writeUnpackedFilesManifest } from './unpacked-files'

export async function afterPack(context: AfterPackContext): Promise<void> {
  const { packager, appOutDir, electronPlatformName } = context
  writeUnpackedFilesManifest(packager.getResourcesDir(appOutDir))
  if (electronPlatformName === 'win32') {
    const program = join(appOutDir, `${packager.appInfo.productFilename}.exe`)
    embedWindowsManifest(packager.projectDir, program)
  }
}
