import type { UserAccount } from '@/core/service/users'

/** Returns the full name of a user, or an empty string if none is stored. */
export function getUserFullName({ name, first_name, last_name }: UserAccount): string {
  return name || [first_name, last_name].filter(Boolean).join(' ').trim()
}
