// The service rejects the deletion of a record that other records use. Its response lists the other records.
import { generatePath } from 'react-router'
import { isFailedApiResponse } from '@/core/http/unwrap-response'
import { AppRoute } from '@/core/page/app-route'
import type { DeleteBlocker } from '@/core/service/delete-blockers'
import { adminSectionPath } from '../admin-sections'

export interface BlockedDeletion {
  blockers: DeleteBlocker[]
  /** The explanation of the service. */
  detail?: string
}

/** Reads which records blocked a deletion. Returns `undefined` if the deletion failed for another reason. */
export function readBlockedDeletion(failure: unknown): BlockedDeletion | undefined {
  const body = isFailedApiResponse(failure) ? failure.data : undefined
  if (typeof body !== 'object' || body === null || !('blockers' in body)) return undefined
  const { blockers, detail, message }: { blockers: unknown; detail?: unknown; message?: unknown } = body
  if (!Array.isArray(blockers) || blockers.length === 0) return undefined
  const explanation = [detail, message].find(text => typeof text === 'string' && text !== '')
  return { blockers, ...(typeof explanation === 'string' && { detail: explanation }) }
}

/** Returns the path of the page where the user can change the blocking record, if there is such a page. */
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
