/*
 * Shows the page on which one switchboard is drawn: a header with its actions, the canvas and the
 * dialogs. `useSwitchboardEditor` supplies the drawing, its saved state and the operations, while
 * the component itself keeps only what the screen needs, such as the node type waiting to be
 * placed and which dialog is open. Route conflicts are derived from the flow on each render, and
 * they feed a lasting toast, the disabled save button and the dialog for leaving. Deletion runs in
 * a fixed order: the stored work is cleared, `isDeleted` is set, and an effect navigates away once
 * the blocker has seen that state.
 */
import { ReactFlowProvider } from '@xyflow/react'
import { ArrowLeft, RotateCcw, Trash2 } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useBlocker, useNavigate } from 'react-router'
import { appToaster } from '@/core/announcements/toasts'
import { AppRoute } from '@/core/page/app-route'
import type { Extension } from '@/core/service/extensions'
import type { Switchboard } from '@/core/service/switchboard'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { VantriButton } from '@/ui/button/vantri-button'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { AlertBanner } from '@/ui/text/alert-banner'
import { SwitchboardCanvas } from '../canvas/switchboard-canvas'
import type { KnownNodeType } from '../flow/node-types'
import { findFixedHandleConflicts } from '../flow/write-routing'
import { AddNodeMenu } from './add-node-menu'
import { DeleteSwitchboardDialog } from './delete-switchboard-dialog'
import { LeaveEditorDialog } from './leave-editor-dialog'
import { describeRouteConflict } from './save-checks'
import styles from './switchboard-editor.module.css'
import { useSwitchboardEditor } from './use-switchboard-editor'

interface SwitchboardEditorProps {
  pbxId: number
  /** The id of the switchboard's extension, which is also in the URL. */
  extensionDialPlan: number
  /**
   * The editing store is created from the first value of this prop, so a later value doesn't
   * replace the drawing. Showing another switchboard needs a new mount.
   */
  switchboard: Switchboard
  /** `undefined` until the extensions have loaded. */
  extension: Extension | undefined
}

/**
 * In the old format the canvas is read-only, and the buttons for reverting, adding and saving are
 * absent. Going back and deleting remain possible.
 */
export function SwitchboardEditor({
  pbxId,
  extensionDialPlan,
  switchboard,
  extension,
}: SwitchboardEditorProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const editor = useSwitchboardEditor(pbxId, extensionDialPlan, switchboard)
  const { drawing, flow, isOldFormat, hasChanges, isSaving } = editor
  // Set by the menu and cleared by the canvas through `onAddingEnd`. While it is set, the header's
  // status text asks the user to place the node.
  const [pendingType, setPendingType] = useState<KnownNodeType>()
  const [isReverting, setIsReverting] = useState(false)
  const [isDeleting, setIsDeleting] = useState(false)
  const deleteButton = useRef<HTMLElement>(null)
  // State instead of a direct call of `navigate`, because the blocker below reads the rendered
  // value and would still ask about unsaved work.
  const [isDeleted, setIsDeleted] = useState(false)
  // Evaluated when a navigation is attempted, so it also counts text that is still being typed.
  // After a deletion `hasUnsavedWork` isn't even called.
  const blocker = useBlocker(() => !isDeleted && editor.hasUnsavedWork())
  const title = extension?.name ?? t('switchboard.edit.header.defaultName', { extensionDialPlan })

  const conflicts = findFixedHandleConflicts(flow).map(conflict =>
    describeRouteConflict(conflict, { t, scheduleNames: editor.scheduleNames }),
  )
  // Several conflicts can have the same description, which is shown once. Joining them gives a
  // string that the effect compares by value; an array would be new on each render and would
  // recreate the toast each time.
  const conflictText = [...new Set(conflicts)].join(' ')
  const toastId = `switchboard-route-conflict-${extensionDialPlan}`
  // The cleanup removes the toast when the text changes or the editor unmounts, which is needed
  // because the toast has no time limit. Closing it by hand doesn't enable saving, since the
  // button depends on `conflicts`.
  useEffect(() => {
    if (!conflictText) return
    appToaster.create({
      id: toastId,
      type: 'error',
      title: t('switchboard.edit.routeConflict.title'),
      description: conflictText,
      duration: Number.POSITIVE_INFINITY,
      closable: true,
    })
    return () => appToaster.remove(toastId)
  }, [conflictText, toastId, t])

  // Runs after the render in which the blocker got `isDeleted`, so the navigation passes without a
  // question.
  useEffect(() => {
    if (isDeleted) navigate(AppRoute.SWITCHBOARDS)
  }, [isDeleted, navigate])

  return (
    <section className={styles.editor} aria-label={title}>
      <header className={styles.header}>
        <IconButton
          actionIcon={ArrowLeft}
          variant={IconButtonVariant.Default_100}
          size="sm"
          tooltipText={t('switchboard.edit.header.backToList')}
          onClick={() => navigate(AppRoute.SWITCHBOARDS)}
        />
        <h2>{title}</h2>
        <span role="status" className={pendingType ? undefined : 'visually-hidden'}>
          {pendingType &&
            t('switchboard.edit.canvas.pressToPlace', { node: t(`switchboard.nodeLabels.${pendingType}`) })}
        </span>
        {!isOldFormat && (
          <IconButton
            actionIcon={RotateCcw}
            variant={IconButtonVariant.Default_100}
            size="sm"
            tooltipText={t('switchboard.edit.header.refreshSwitchboard')}
            disabled={!hasChanges || isSaving}
            onClick={() => setIsReverting(true)}
          />
        )}
        <IconButton
          actionIcon={Trash2}
          variant={IconButtonVariant.Destructive_000}
          size="sm"
          tooltipText={t('switchboard.edit.header.deleteSwitchboard')}
          onClick={({ currentTarget }) => {
            // The button is taken from the click event, and must be in the ref before the dialog
            // opens.
            deleteButton.current = currentTarget
            setIsDeleting(true)
          }}
        />
        {!isOldFormat && (
          <>
            <AddNodeMenu
              hasStart={flow.nodes.some(({ type }) => type === 'start')}
              onSelect={setPendingType}
            />
            <VantriButton isLoading={isSaving} disabled={conflicts.length > 0} onClick={editor.save}>
              {t('switchboard.edit.header.save')}
            </VantriButton>
          </>
        )}
      </header>
      {isOldFormat && (
        <AlertBanner type="warning">
          <strong>{t('switchboard.edit.oldFormat.warning')}</strong>
          <p>{t('switchboard.edit.oldFormat.description')}</p>
        </AlertBanner>
      )}
      <div className={styles.canvas}>
        <ReactFlowProvider>
          <SwitchboardCanvas
            drawing={drawing}
            pbxId={pbxId}
            isReadOnly={isOldFormat}
            pendingType={pendingType}
            onAddingEnd={() => setPendingType(undefined)}
          />
        </ReactFlowProvider>
        {flow.nodes.length === 0 && !isOldFormat && (
          <div className={styles.empty}>
            <EmptyState
              title={t('switchboard.edit.canvas.emptyTitle')}
              description={t('switchboard.edit.canvas.emptyDescription')}
            />
          </div>
        )}
      </div>
      <ConfirmDialog
        open={isReverting}
        isDestructive
        title={t('switchboard.edit.revert.title')}
        message={t('switchboard.edit.revert.body')}
        confirmLabel={t('switchboard.edit.revert.confirm')}
        cancelLabel={t('switchboard.edit.revert.cancel')}
        onClose={() => setIsReverting(false)}
        onConfirm={() => {
          editor.revert()
          setIsReverting(false)
        }}
      />
      <ConfirmDialog
        open={editor.hasConflict}
        title={t('switchboard.edit.versionConflict.title')}
        message={t('switchboard.edit.versionConflict.body')}
        confirmLabel={t('switchboard.edit.versionConflict.loadLatest')}
        cancelLabel={t('switchboard.edit.versionConflict.keepWorking')}
        onClose={editor.keepOwnVersion}
        onConfirm={editor.loadLatest}
      />
      <LeaveEditorDialog blocker={blocker} canSave={conflicts.length === 0} save={editor.save} />
      <DeleteSwitchboardDialog
        buttonRef={deleteButton}
        switchboard={
          isDeleting ? { id: extensionDialPlan, name: extension?.name, uuid: extension?.uuid } : undefined
        }
        onClose={() => setIsDeleting(false)}
        onDeleted={() => {
          // The draft and the saved snapshot go first, so that neither is left behind for a
          // deleted switchboard when the page is left.
          editor.clearStoredWork()
          setIsDeleted(true)
        }}
      />
    </section>
  )
}
