// Reads the section of the administration from a path, and picks the section to open first.
import { AppRoute } from '@/core/page/app-route'
import { readLocalStorageValue, writeLocalStorageValue } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { asString } from '@/core/storage/stored-shapes'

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
  const last = readLocalStorageValue(StorageKey.AdminLastMenu, '', asString)
  return allowed.includes(last) ? last : allowed[0]
}
