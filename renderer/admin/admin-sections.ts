// Which section of the administration an address names, and which one somebody comes back to.
import { AppRoute } from '@/core/page/app-route'
import { readLocalStorageValue, writeLocalStorageValue } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { asText } from '@/core/storage/stored-shapes'

export function getAdminSection(pathname: string): string {
  return pathname.replace(/^\/admin(\/|$)/, '').split('/')[0] ?? ''
}

export function adminSectionPath(section: string): string {
  return `${AppRoute.ADMIN}/${section}`
}

export function rememberAdminSection(section: string): void {
  writeLocalStorageValue(StorageKey.AdminLastMenu, section)
}

/** Where somebody was last, if they still may go there. */
export function pickAdminSection(allowed: readonly string[]): string | undefined {
  const last = readLocalStorageValue(StorageKey.AdminLastMenu, '', asText)
  return allowed.includes(last) ? last : allowed[0]
}
