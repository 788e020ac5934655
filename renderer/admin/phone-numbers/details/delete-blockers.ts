// What the service says when a number can't be deleted because something still uses it.
import { generatePath } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import type { DeleteBlocker } from '@/core/service/phone-numbers'

/** Nothing for any other refusal. */
export function readBlockedDelete(body: unknown): { blockers: DeleteBlocker[]; detail?: string } | undefined {
  if (typeof body !== 'object' || body === null || !('blockers' in body)) return undefined
  const { blockers, detail, message }: { blockers: unknown; detail?: unknown; message?: unknown } = body
  if (!Array.isArray(blockers) || blockers.length === 0) return undefined
  const words = [detail, message].find(text => typeof text === 'string' && text !== '')
  return { blockers, ...(typeof words === 'string' && { detail: words }) }
}

/** Where somebody can take the number away from what uses it. */
export function findBlockerPage({ resource_type: type, resource_id: id }: DeleteBlocker): string | undefined {
  if (id === null || id === undefined) return undefined
  switch (type) {
    case 'message_group':
      return generatePath(AppRoute.MESSAGING_GROUP_DETAIL, { groupId: String(id) })
    default:
      return undefined
  }
}
