import { notifyManager, type QueryKey } from '@tanstack/react-query'
import { queryClient } from './query-client'

/**
 * Writes a saved change to the cached record, so that it shows even if the following refetch fails. Resolves once all
 * components have rendered it, so that a form can discard its input.
 */
export async function updateCachedRecord(recordKey: QueryKey, saved: object): Promise<void> {
  // A pending response may be older than the change.
  await queryClient.cancelQueries({ queryKey: recordKey, exact: true })
  queryClient.setQueryData(recordKey, (cached: object | undefined) => cached && { ...cached, ...saved })
  // The service may also have changed fields that the response lacks.
  void queryClient.invalidateQueries({ queryKey: recordKey, exact: true })
  await new Promise<void>(resolve => notifyManager.schedule(resolve))
}
