// Runs before a package is built: selects the installer script of the edition, and lets the installer print its steps.
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { BeforePackContext } from 'app-builder-lib'
import { writeInstallerScript } from './partner-edition'

export async function beforePack({ packager }: BeforePackContext): Promise<void> {
  const partner = process.env.PARTNER_ID || 'default'
  if (partner !== 'default') writeInstallerScript(packager.projectDir, partner)
  printDetails(packager.projectDir)
}

/** Turns on the output of the installer's steps, which the packager's own script hides without a setting for it. */
function printDetails(project: string): void {
  const script = join(project, 'node_modules/app-builder-lib/templates/nsis/installSection.nsh')
  try {
    const text = readFileSync(script, 'utf8')
    writeFileSync(script, text.replace('SetDetailsPrint none', 'SetDetailsPrint both'))
  } catch (error) {
    console.warn(`The installer will not print its steps: ${error}`)
  }
}
