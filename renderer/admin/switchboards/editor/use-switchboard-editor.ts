// Loads, saves and stores the drawing of a switchboard, and shows the results to the user.
import { focusManager, useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useMemo, useState, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showErrorToast, showInfoToast, showSuccessToast } from '@/core/announcements/toasts'
import { queryClient } from '@/core/cache/query-client'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { invalidateRecords } from '@/core/records/changes'
import { fetchDeletedExtensionIds } from '@/core/records/extensions'
import { allMessageGroupsQuery } from '@/core/records/message-groups'
import { schedulesWithIdAndUuidQuery } from '@/core/records/schedules'
import type { Switchboard } from '@/core/service/switchboard'
import { isReloadingAfterSignOut } from '@/core/session/reload-after-sign-out'
import { useReportUnsavedWorkToAllTabs } from '@/core/session/unsaved-work'
import { getApiFamilies } from '@/core/session/use-api'
import type { FlowData } from '../flow/flow'
import { getFlowFingerprint } from '../flow/flow-fingerprint'
import { findReachableNodes } from '../flow/invalid-settings'
import { getNodeExtensionIds } from '../flow/node-settings'
import { parseSwitchboardData } from '../flow/read-switchboard'
import { refetchSelectableRecords, switchboardQuery, WrongSwitchboardError } from '../switchboard-queries'
import { validateAndConvertFlow } from './save-checks'
import { SwitchboardEditorStore } from './switchboard-editor-store'

/**
 * Each change restarts this wait. Changes at 0, 100 and 200 ms therefore lead to one write, at 500
 * ms.
 */
const DRAFT_DELAY_MS = 300

/** `id` is the id in the URL, and `initialSwitchboard` the switchboard as it was loaded first. */
export function useSwitchboardEditor(pbxId: number, id: number, initialSwitchboard: Switchboard) {
  const { t } = useTranslation()
  // The initializer runs once per mount, so later values of `id` and `initialSwitchboard` don't
  // reach the store.
  const [editor] = useState(() => new SwitchboardEditorStore(id, initialSwitchboard))
  const { drawing } = editor
  const flow = useSyncExternalStore(drawing.watch, () => drawing.flow)
  // Works because the store replaces its state object with each change: React compares the
  // snapshots by identity and would miss a mutation.
  const { isOldFormat, isSaving } = useSyncExternalStore(editor.watch, () => editor.state)

  const { data: groups } = useQuery(allMessageGroupsQuery(pbxId))
  const { data: schedules } = useQuery(schedulesWithIdAndUuidQuery(pbxId))
  const scheduleNames = useMemo(
    () => new Map((schedules ?? []).map(schedule => [String(schedule.id), schedule.name])),
    [schedules],
  )
  // The user may have created or deleted records in another tab, or a colleague may have.
  useEffect(() => focusManager.subscribe(isFocused => isFocused && refetchSelectableRecords(pbxId)), [pbxId])
  // Until the query has data, the version loaded first stands in, so the comparisons below have a
  // version to work with.
  const { data: storedSwitchboard = initialSwitchboard } = useQuery(switchboardQuery(pbxId, id))
  // Compares content, so a change that the user undoes by hand no longer counts. The store caches
  // fingerprints by flow, which keeps this affordable on each render.
  const hasChanges = editor.hasChanges(groups)
  // Held back during a save, because the save itself fetches the latest version into the cache,
  // and the dialog would open before the save has ended.
  const hasNewerVersion = !isSaving && editor.isNewerVersion(storedSwitchboard, groups)
  const hasConflict = hasNewerVersion && hasChanges

  // Loading also moves the base date to that of the stored version, which makes `hasNewerVersion`
  // false on the next render and ends the conflict.
  const loadLatest = () => {
    editor.load(storedSwitchboard)
    showInfoToast({
      message: t('switchboard.edit.refresh.newerVersionTitle'),
      description: t('switchboard.edit.refresh.newerVersionDescription'),
    })
  }
  const loadColleagueVersion = useEffectEvent(loadLatest)
  // With nothing to lose, the colleague's version is loaded without asking. With changes,
  // `hasConflict` opens a dialog instead.
  useEffect(() => {
    if (hasNewerVersion && !hasChanges) loadColleagueVersion()
  }, [hasNewerVersion, hasChanges])

  const storeDraft = useEffectEvent(() => editor.storeDraft(groups))
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change is stored
  useEffect(() => {
    // `hasChanges` is a dependency too, because a successful save leaves the flow as it is, but
    // the draft must then be cleared.
    const timer = setTimeout(storeDraft, DRAFT_DELAY_MS)
    return () => clearTimeout(timer)
  }, [flow, hasChanges])
  /** Returns whether there are unsaved changes, including text in the focused field. */
  const hasUnsavedWork = (): boolean => {
    // The blur brings typed text into the drawing before it is compared, and the focus returns so
    // that the user can go on typing.
    const field = commitTypedText()
    field?.focus()
    return editor.hasChanges(groups)
  }
  useReportUnsavedWorkToAllTabs(hasChanges)
  const handleBeforeUnload = useEffectEvent((event: BeforeUnloadEvent) => {
    // `hasUnsavedWork` comes first, as it also commits the typed text that `storeDraft` writes
    // next. During a reload after signing out the browser doesn't ask, and the draft keeps the
    // work.
    if (hasUnsavedWork() && !isReloadingAfterSignOut()) event.preventDefault()
    // Written at once, because the page may be gone before the delayed write runs.
    storeDraft()
  })
  useEffect(() => {
    const listener = (event: BeforeUnloadEvent) => handleBeforeUnload(event)
    window.addEventListener('beforeunload', listener)
    return () => window.removeEventListener('beforeunload', listener)
  }, [])

  const showValidationError = (description: string): false => {
    showErrorToast({ message: t('switchboard.edit.save.cannotSave'), description })
    return false
  }

  const showSaveError = (failure: unknown): false => {
    if (failure instanceof WrongSwitchboardError)
      return showValidationError(t('switchboard.edit.save.targetMismatch'))
    showApiErrorToast(failure, {
      title: t('switchboard.edit.save.failed'),
      defaultDescription: t('switchboard.edit.save.unexpectedError'),
    })
    return false
  }

  // Both parameters describe the same drawing: `document` goes to the service, and `sentFlow`
  // becomes the version that later changes are compared with.
  const send = async (sentFlow: FlowData, document: object): Promise<boolean> => {
    try {
      const saved = unwrapResponse(
        await getApiFamilies().switchboard.updateSwitchboard(id, {
          extension_dial_plan: id,
          json_data: [document],
        }),
      )
      // Moves the base date on before the answer enters the cache, so that the user's own version
      // isn't taken for a colleague's.
      editor.handleSaved(sentFlow, saved.updated_at)
      queryClient.setQueryData(switchboardQuery(pbxId, id).queryKey, saved)
      void invalidateRecords('switchboard')
      showSuccessToast({ message: t('switchboard.edit.save.success') })
      return true
    } catch (failure) {
      // If only the answer was lost, the service may hold this flow. Remembering it lets
      // `isNewerVersion` recognize it later.
      editor.handleFailure(sentFlow)
      return showSaveError(failure)
    }
  }

  /** Resolves to whether the switchboard was saved. */
  const save = async (): Promise<boolean> => {
    // Reads the store instead of the rendered value, so a second click before the next render is
    // refused as well.
    if (editor.state.isSaving || hasConflict) return false
    commitTypedText()
    editor.setSaving(true)
    try {
      // Taken after the typed text is committed, and kept through the requests below. What the
      // user draws meanwhile stays unsaved.
      const sentFlow = drawing.flow
      // Without a fingerprint the flow couldn't be compared with stored versions afterwards, so it
      // isn't sent.
      if (getFlowFingerprint(sentFlow, groups) === undefined)
        return showValidationError(t('common.genericError'))
      // Only nodes that a call can reach count, so an unconnected node with a deleted extension
      // adds nothing to this check.
      const extensionIds = findReachableNodes(sentFlow).flatMap(getNodeExtensionIds).map(Number)
      const deletedExtensions = await fetchDeletedExtensionIds(pbxId, extensionIds)
      const checked = validateAndConvertFlow(sentFlow, groups ?? [], { t, scheduleNames, deletedExtensions })
      if (!('routing' in checked)) {
        if (checked.errors) drawing.setErrors(checked.errors)
        return showValidationError(checked.reason)
      }
      // Saving would overwrite a version that a colleague has saved in the meantime, so this check comes last.
      const latest = await queryClient.fetchQuery({
        ...switchboardQuery(pbxId, id),
        staleTime: 0,
        retry: false,
      })
      // The dialog about the colleague's version opens when `isSaving` is `false` again.
      if (editor.isNewerVersion(latest, groups)) return false
      if (parseSwitchboardData(latest.json_data).isOldFormat) {
        return showValidationError(t('switchboard.edit.oldFormat.description'))
      }
      // The `await` matters: without it `finally` would end the saving state while the request is
      // still running.
      return await send(sentFlow, checked.routing)
    } catch (failure) {
      return showSaveError(failure)
    } finally {
      editor.setSaving(false)
    }
  }

  return {
    drawing,
    flow,
    isOldFormat,
    hasChanges,
    hasUnsavedWork,
    isSaving,
    hasConflict,
    scheduleNames,
    save,
    // Makes the colleague's version the new base while the drawing stays, so the conflict ends and
    // the next save replaces that version.
    keepOwnVersion: () => editor.acknowledge(storedSwitchboard, groups),
    loadLatest,
    revert: () => {
      // The editor can't show this version, but loading it shows a warning about the old format.
      if (parseSwitchboardData(storedSwitchboard.json_data).isOldFormat) editor.load(storedSwitchboard)
      else editor.revert()
      showSuccessToast({
        message: t('switchboard.edit.revert.success'),
        description: t('switchboard.edit.revert.successDescription'),
      })
    },
    clearStoredWork: () => editor.clearStored(),
  }
}

/** Removes the focus from a field, so that its text is committed, and returns the field. */
function commitTypedText(): HTMLElement | undefined {
  // If the focus is elsewhere, such as on a button or the page body, nothing is blurred and the
  // caller has nothing to focus again.
  const field = document.activeElement
  if (!(field instanceof HTMLElement) || !field.matches('input, select, textarea')) return undefined
  field.blur()
  return field
}
