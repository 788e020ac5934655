// Reads the section of the administration from a path, and picks the section to open first.
import { AppRoute } from '@/core/page/app-route'
import { readLocalStorageValue, writeLocalStorageValue } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { parseStoredString } from '@/core/storage/stored-value-parsers'

export function getAdminSection(pathname: string): string {
  return pathname.replace(/^\/admin(\/|$)/, '').split('/')[0] ?? ''
}

export function adminSectionPath(section: string): string {
  return `${AppRoute.ADMIN}/${section}`
}

export function rememberAdminSection(section: string): void {
  writeLocalStorageValue(StorageKey.AdminLastMenu, section)
}

/** Returns the section that was opened last, or the first allowed one if the user may no longer open it. */
export function pickAdminSection(allowed: readonly string[]): string | undefined {
  const lastSection = readLocalStorageValue(StorageKey.AdminLastMenu, '', parseStoredString)
  return allowed.includes(lastSection) ? lastSection : allowed[0]
}
