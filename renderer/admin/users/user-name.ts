import type { UserAccount } from '@/core/service/users'

/** What somebody is called; empty when nobody has said. */
export function getUserName({ name, first_name, last_name }: UserAccount): string {
  return name || [first_name, last_name].filter(Boolean).join(' ').trim()
}
