import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog, type ModalDialogProps } from '@/ui/dialog/modal-dialog'
import { useLastNonEmpty } from '@/ui/dialog/use-last-non-empty'
import { type BlockedDeletion, getBlockingRecordPath } from './blocked-deletion'
import styles from './blocked-deletion-dialog.module.css'

interface BlockedDeletionDialogProps extends Pick<ModalDialogProps, 'finalFocusEl'> {
  title: string
  /** Shown if the service gives no explanation. */
  description: string
  /** The dialog is open while this is set. */
  deletion: BlockedDeletion | undefined
  onClose: () => void
}

/** Lists what still uses a record that the user tried to delete. */
export function BlockedDeletionDialog({
  title,
  description,
  deletion,
  onClose,
  ...dialog
}: BlockedDeletionDialogProps) {
  const { t } = useTranslation()
  const shown = useLastNonEmpty(deletion)
  return (
    <ModalDialog
      {...dialog}
      open={deletion !== undefined}
      size="sm"
      role="alertdialog"
      title={title}
      description={shown?.detail ?? description}
      onClose={onClose}
      footer={<VantriButton onClick={onClose}>{t('phoneNumbers.detail.deleteBlockedClose')}</VantriButton>}
    >
      <ul className={styles.blockers}>
        {shown?.blockers.map((blocker, index) => {
          const page = getBlockingRecordPath(blocker)
          return (
            <li key={`${blocker.kind} ${blocker.resource_id ?? index}`}>
              <strong>{blocker.label}</strong>:{' '}
              {page ? (
                // This dialog closes first, because a page with unsaved changes asks in another one whether to leave.
                <Link to={page} onClick={onClose}>
                  {blocker.name}
                </Link>
              ) : (
                blocker.name
              )}
            </li>
          )
        })}
      </ul>
    </ModalDialog>
  )
}
