import { useMutation } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { isNotFoundError } from '@/core/cache/failures'
import { useServerSideRecordSearch } from '@/core/cache/record-search'
import { isFailedApiResponse, unwrapResponse } from '@/core/http/unwrap-response'
import { invalidateRecords } from '@/core/records/changes'
import { paginatedLocationsQuery } from '@/core/records/locations'
import type { PbxLocation } from '@/core/service/pbx-locations'
import { getApiFamilies } from '@/core/session/use-api'
import { DeleteAndReplaceDialog } from '@/ui/dialog/delete-and-replace-dialog'
import { findFocusAfterRowRemoval } from '@/ui/list/neighbor-focus'

const MAX_CANDIDATES = 50

export interface LocationToDelete {
  location: PbxLocation
  /** The delete button in the row of the location. After the deletion, the focus moves to a row near it. */
  button: HTMLElement
}

interface DeleteLocationDialogProps {
  pbxId: number
  /** `undefined` while the dialog is closed. */
  target: LocationToDelete | undefined
  onClose: () => void
}

/** Asks for confirmation and deletes a location. If it still has lines, the user selects another location for them. */
export function DeleteLocationDialog({ pbxId, target, onClose }: DeleteLocationDialogProps) {
  // Keeps the location after the dialog closes, so its name stays during the closing animation.
  const [shown, setShown] = useState<{ target: LocationToDelete; openCount: number }>()
  if (target && target !== shown?.target) setShown({ target, openCount: (shown?.openCount ?? 0) + 1 })
  return (
    shown && (
      <DeleteDialog
        key={shown.openCount}
        pbxId={pbxId}
        {...shown.target}
        isOpen={target !== undefined}
        onClose={onClose}
      />
    )
  )
}

interface DeleteDialogProps extends LocationToDelete {
  pbxId: number
  isOpen: boolean
  onClose: () => void
}

function DeleteDialog({ pbxId, location, button, isOpen, onClose }: DeleteDialogProps) {
  const { t } = useTranslation()
  const focusTarget = useRef<HTMLElement>(undefined)
  // Set if the service rejects the deletion because lines still use the location.
  const [remainingLineCount, setRemainingLineCount] = useState<number>()
  const needsSuccessor = remainingLineCount !== undefined
  const candidates = useServerSideRecordSearch({
    createQuery: search =>
      paginatedLocationsQuery(pbxId, { limit: MAX_CANDIDATES, ordering: 'name', search }),
    isEnabled: isOpen && needsSuccessor,
  })
  const deletion = useMutation({
    mutationFn: async (replacement: PbxLocation | undefined) => {
      const response = await getApiFamilies().pbxLocations.deleteLocation(location.id, {
        new_location_id: replacement?.id,
      })
      // Another user may have deleted the location already. That counts as a success.
      if (!isNotFoundError(response)) unwrapResponse(response)
    },
    onSuccess: () => {
      focusTarget.current = findFocusAfterRowRemoval(button)
      onClose()
      showSuccessToast({ message: t('pbxLocations.deleteModal.success') })
    },
    onError: failure => {
      const count = readRemainingLineCount(failure)
      if (count === undefined) showApiErrorToast(failure, { title: t('pbxLocations.deleteModal.error') })
      else setRemainingLineCount(count)
    },
    onSettled: () => void invalidateRecords('location'),
  })
  const prompt = t('pbxLocations.deleteModal.reassignPrompt', { count: remainingLineCount ?? 0 })
  return (
    <DeleteAndReplaceDialog
      open={isOpen}
      title={t('pbxLocations.deleteModal.header')}
      message={t('pbxLocations.deleteModal.confirmMessage', { name: location.name })}
      needsSuccessor={needsSuccessor}
      candidates={{ ...candidates, found: candidates.found?.filter(({ id }) => id !== location.id) }}
      getOption={({ id, name }) => ({ key: String(id), label: name })}
      texts={{
        checking: '',
        successor: prompt,
        searchLabel: prompt,
        placeholder: t('pbxLocations.deleteModal.reassignSelectPlaceholder'),
        searching: t('systemSettings.common.loading'),
        failed: t('pbxLocations.loadError'),
        noMatches: t('users.list.emptyNoResultsTitle'),
        noCandidates: t('pbxLocations.deleteModal.noOtherLocations'),
        confirm: t(`pbxLocations.deleteModal.${needsSuccessor ? 'confirmReassign' : 'confirm'}`),
        cancel: t('pbxLocations.deleteModal.cancel'),
      }}
      isLoading={deletion.isPending}
      finalFocusEl={() => focusTarget.current ?? null}
      onConfirm={replacement => deletion.mutate(replacement)}
      onClose={onClose}
    />
  )
}

/** Returns how many lines prevent the deletion, or `undefined` if it failed for another reason. */
function readRemainingLineCount(failure: unknown): number | undefined {
  if (!isFailedApiResponse(failure) || typeof failure.data !== 'object' || failure.data === null)
    return undefined
  const body: { requires_reassignment?: unknown; extension_count?: unknown } = failure.data
  return body.requires_reassignment === true ? Number(body.extension_count) || 0 : undefined
}
