// A partner's edition of the desktop app: `partner-configs/<its id>.json` says how it differs from the standard one.
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

interface PartnerEdition {
  partnerName: string
  appId: string
  /** Relative to the folder of the project. */
  iconPath: { win: string; mac?: string }
  /** The bucket of its releases. Without one, the edition never updates itself. */
  bucket?: string
}

export function readPartnerEdition(project: string, partner: string): PartnerEdition {
  return JSON.parse(readFileSync(join(project, `partner-configs/${partner}.json`), 'utf8'))
}

/** Writes the installer script of the partner's edition beside the standard one. */
export function writeInstallerScript(project: string, partner: string): void {
  console.log(`Processing partner-specific Windows configuration for: ${partner}`)
  const template = join(project, 'resources/win/installer-partner.nsh')
  const script = join(project, 'resources/win/installer-generated.nsh')
  try {
    // The old script is removed first, so that no later error leaves a partner with the installer of another.
    rmSync(script, { force: true })
    const { partnerName, appId, iconPath } = readPartnerEdition(project, partner)
    const icon = join(project, iconPath.win)
    console.log(`Icon path: ${icon}`)
    if (existsSync(icon)) console.log(`Partner icon file found: ${icon}`)
    else console.warn(`Partner icon file not found: ${icon}`)
    if (!existsSync(template)) return
    const values: Record<string, string> = {
      PARTNER_NAME_PLACEHOLDER: partnerName,
      PARTNER_PROTOCOL_PLACEHOLDER: 'vantri',
      PARTNER_REGISTRY_KEY_PLACEHOLDER: appId.replaceAll('.', ''),
    }
    const text = readFileSync(template, 'utf8')
    const content = text.replace(/PARTNER_[A-Z_]+_PLACEHOLDER/g, placeholder =>
      quote(values[placeholder] ?? placeholder),
    )
    writeFileSync(script, content)
    console.log(`Generated partner-specific installer script: ${script}`)
  } catch (error) {
    console.error(`Error loading partner config: ${error instanceof Error ? error.message : error}`)
  }
}

/** Escapes a text for double quotes in the installer script, where `$` begins variables and escape sequences. */
function quote(text: string): string {
  return text.replace(/[^A-Za-z0-9 .,&()-]/gu, character => {
    if (character === '$') return '$$'
    if (character === '"') return '$\\"'
    return `\${U+${character.codePointAt(0)?.toString(16).toUpperCase()}}`
  })
}
