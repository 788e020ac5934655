// Before a package is made: its installer becomes that of the right edition, and says what it does.
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { BeforePackContext } from 'app-builder-lib'
import { writeInstallerScript } from './partner-edition'

export async function beforePack({ packager }: BeforePackContext): Promise<void> {
  const partner = process.env.PARTNER_ID || 'default'
  if (partner !== 'default') writeInstallerScript(packager.projectDir, partner)
  printDetails(packager.projectDir)
}

/** The packager's own script tells nothing, and has no setting for it. */
function printDetails(project: string): void {
  const script = join(project, 'node_modules/app-builder-lib/templates/nsis/installSection.nsh')
  try {
    const text = readFileSync(script, 'utf8')
    writeFileSync(script, text.replace('SetDetailsPrint none', 'SetDetailsPrint both'))
  } catch (error) {
    console.warn(`The installer will not print its steps: ${error}`)
  }
}
