// The service rejects the deletion of a record that other records use, and lists these.
import { generatePath } from 'react-router'
import { isApiFailure } from '@/core/http/unwrap-response'
import { AppRoute } from '@/core/page/app-route'
import type { DeleteBlocker } from '@/core/service/delete-blockers'
import { adminSectionPath } from '../admin-sections'

export interface BlockedDeletion {
  blockers: DeleteBlocker[]
  /** The explanation of the service. */
  detail?: string
}

/** Returns `undefined` for a deletion that failed for any other reason. */
export function readBlockedDeletion(failure: unknown): BlockedDeletion | undefined {
  const body = isApiFailure(failure) ? failure.data : undefined
  if (typeof body !== 'object' || body === null || !('blockers' in body)) return undefined
  const { blockers, detail, message }: { blockers: unknown; detail?: unknown; message?: unknown } = body
  if (!Array.isArray(blockers) || blockers.length === 0) return undefined
  const explanation = [detail, message].find(text => typeof text === 'string' && text !== '')
  return { blockers, ...(typeof explanation === 'string' && { detail: explanation }) }
}

/** Returns the page where the user can change the record that blocks the deletion. */
export function getBlockingRecordPath({
  resource_type: type,
  resource_id: id,
}: DeleteBlocker): string | undefined {
  if (id === null || id === undefined) return undefined
  switch (type) {
    case 'message_group':
      return generatePath(AppRoute.MESSAGING_GROUP_DETAIL, { groupId: String(id) })
    case 'switchboard':
      return generatePath(AppRoute.SWITCHBOARD_EDIT, { extensionDialPlan: String(id) })
    case 'location':
      return adminSectionPath('locations')
    default:
      return undefined
  }
}
