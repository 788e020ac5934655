// The query for the voicemail lists of a PBX, and mutations for voicemails.
import { useMutation } from '@tanstack/react-query'
import {
  createInfiniteListQuery,
  removeFromCachedLists,
  updateRecordInCachedLists,
} from '@/core/cache/paged-list'
import { createPollingInterval, queryClient } from '@/core/cache/query-client'
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED, ToastDisposition } from '@/core/events/process-updated'
import { formatApiError } from '@/core/http/api-error-details'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { getVoicemailListsKeyPrefix, getVoicemailsKeyPrefix, voicemailQuery } from '@/core/records/voicemails'
import type { VoicemailRecord } from '@/core/service/voicemails'
import { getApiFamilies } from '@/core/session/use-api'
import { voicemailBoxesQuery } from './voicemail-boxes'

const PAGE_SIZE = 25
const POLL_INTERVAL_MS = 5 * 60_000

interface VoicemailSearch {
  search?: string | undefined
  /** Undefined for all boxes. */
  boxId?: number | undefined
  isUnread: boolean
}

export function infiniteVoicemailListQuery(pbxId: number, { search, boxId, isUnread }: VoicemailSearch) {
  return {
    ...createInfiniteListQuery({
      queryKey: [...getVoicemailListsKeyPrefix(pbxId), { search, boxId, isUnread }],
      keepsPreviousRecords: true,
      fetchPage: async (offset, signal) =>
        unwrapResponse(
          await getApiFamilies().voicemails.getVoicemails(
            {
              pbxId,
              offset,
              limit: PAGE_SIZE,
              search,
              extensionId: boxId,
              unread: isUnread ? 'true' : 'all',
            },
            { signal },
          ),
        ),
    }),
    // A returning user expects the newest voicemails.
    staleTime: 0,
    refetchInterval: createPollingInterval(POLL_INTERVAL_MS),
  }
}

const invalidateUnreadCounts = (pbxId: number) =>
  void queryClient.invalidateQueries({ queryKey: voicemailBoxesQuery(pbxId).queryKey })

/** Refetches lists and counts, which may still include a voicemail that was deleted or moved. */
export function invalidateVoicemailListsAndCounts(pbxId: number): void {
  void queryClient.invalidateQueries({ queryKey: getVoicemailListsKeyPrefix(pbxId) })
  invalidateUnreadCounts(pbxId)
}

/**
 * The changes of one voicemail are sent one after the other. Otherwise, a request that is repeated because its response
 * was lost could undo a later change.
 */
const getChangeScope = (id: number) => ({ id: `changes of voicemail ${id}` })

/** Marks a voicemail as read or unread. A list of unread voicemails keeps it until the next refetch. */
export function useSetVoicemailRead(pbxId: number, id: number) {
  return useMutation({
    scope: getChangeScope(id),
    mutationFn: async (isRead: boolean) => {
      const { markVoicemailRead, markVoicemailUnread } = getApiFamilies().voicemails
      return unwrapResponse(await (isRead ? markVoicemailRead(id) : markVoicemailUnread(id)))
    },
    onSuccess: (_response, isRead) =>
      updateCachedVoicemail(pbxId, id, { read_at: isRead ? new Date().toISOString() : null }),
    onSettled: () => invalidateUnreadCounts(pbxId),
  })
}

function updateCachedVoicemail(pbxId: number, id: number, changes: Partial<VoicemailRecord>): void {
  queryClient.setQueryData(voicemailQuery(pbxId, id).queryKey, cached => cached && { ...cached, ...changes })
  void updateRecordInCachedLists<VoicemailRecord>(getVoicemailListsKeyPrefix(pbxId), id, changes)
}

/** Removes the row at once, and restores it if the service rejects the deletion. */
export function useDeleteVoicemail(pbxId: number) {
  return useMutation({
    mutationFn: async (id: number) => unwrapResponse(await getApiFamilies().voicemails.deleteVoicemail(id)),
    onMutate: id => removeFromCachedLists(getVoicemailListsKeyPrefix(pbxId), id),
    onSettled: (_response, error, _id, restore) => {
      if (error) restore?.()
      invalidateUnreadCounts(pbxId)
      void queryClient.invalidateQueries({ queryKey: getVoicemailsKeyPrefix(pbxId) })
    },
  })
}

interface VoicemailMove {
  voicemail: VoicemailRecord
  boxId: number
  marksUnread: boolean
}

export function useMoveVoicemail(pbxId: number, voicemailId: number) {
  const emitResult = (
    disposition: ToastDisposition,
    { voicemail, boxId, marksUnread }: VoicemailMove,
    message = '',
  ) =>
    EmitterService.emit(PROCESS_UPDATED, {
      disposition,
      domain: 'VOICEMAIL',
      operation: 'moveVoicemail',
      context: { voicemailId: voicemail.id, newExtensionId: boxId, markAsUnread: marksUnread },
      message,
    })
  return useMutation({
    scope: getChangeScope(voicemailId),
    mutationFn: async ({ voicemail: { id, read_at }, boxId, marksUnread }: VoicemailMove) => {
      const { markVoicemailRead, markVoicemailUnread, moveVoicemail } = getApiFamilies().voicemails
      // Marked first, since the user may lose access by moving the voicemail.
      if (marksUnread) unwrapResponse(await markVoicemailUnread(id))
      const response = await moveVoicemail(id, boxId)
      if (!response.ok && marksUnread && read_at) await markVoicemailRead(id)
      return unwrapResponse(response)
    },
    onSuccess: (_response, move) => {
      const { voicemail, boxId, marksUnread } = move
      const listsQueryKey = getVoicemailListsKeyPrefix(pbxId)
      removeFromCachedLists([...listsQueryKey, { boxId: voicemail.extension_id }], voicemail.id)
      updateCachedVoicemail(pbxId, voicemail.id, {
        extension_id: boxId,
        ...(marksUnread && { read_at: null }),
      })
      emitResult(ToastDisposition.Success, move)
    },
    onError: (failure, move) => emitResult(ToastDisposition.Error, move, formatApiError(failure)),
    onSettled: () => {
      // The open voicemail is not refetched here: the dialog is still closing over it, and the user may have lost
      // access.
      void queryClient.invalidateQueries({ queryKey: getVoicemailsKeyPrefix(pbxId), refetchType: 'none' })
      invalidateVoicemailListsAndCounts(pbxId)
    },
  })
}
