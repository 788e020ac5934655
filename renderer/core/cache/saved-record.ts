import { notifyManager, type QueryKey } from '@tanstack/react-query'
import { queryClient } from './query-client'

/**
 * After a save: the record is known with what was saved, even if the service then fails to tell it anew. Resolves once
 * every screen shows it, so that a form can let go of what was typed.
 */
export async function keepSaved(recordKey: QueryKey, saved: object): Promise<void> {
  // An answer that is under way may have been written before.
  await queryClient.cancelQueries({ queryKey: recordKey, exact: true })
  queryClient.setQueryData(recordKey, (known: object | undefined) => known && { ...known, ...saved })
  await new Promise<void>(resolve => notifyManager.schedule(resolve))
}
