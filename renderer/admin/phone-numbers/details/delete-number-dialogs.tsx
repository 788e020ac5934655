import { useMutation } from '@tanstack/react-query'
import { type RefObject, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link, useNavigate } from 'react-router'
import { isApiFailure } from '@/core/http/take-answer'
import { AppRoute } from '@/core/page/app-route'
import { showRefusalToast } from '@/core/page/refusal-toast'
import { showSuccessToast } from '@/core/page/toasts'
import type { DeleteBlocker } from '@/core/service/phone-numbers'
import { VantriButton } from '@/ui/button/vantri-button'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { deleteNumber } from '../number-queries'
import { findBlockerPage, readBlockedDelete } from './delete-blockers'
import styles from './number-details.module.css'

interface DeleteNumberDialogsProps {
  numberId: number
  open: boolean
  onClose: () => void
  /** Has led here. */
  buttonRef: RefObject<HTMLButtonElement | null>
}

/** Asks first; what still uses the number is told in place of the question. */
export function DeleteNumberDialogs({ numberId, open, onClose, buttonRef }: DeleteNumberDialogsProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const [blocked, setBlocked] = useState<{ isOpen: boolean; detail?: string; blockers: DeleteBlocker[] }>({
    isOpen: false,
    blockers: [],
  })
  const deletion = useMutation({
    mutationFn: () => deleteNumber(numberId),
    onSuccess: () => showSuccessToast({ message: t('phoneNumbers.detail.toast.deleteSuccess') }),
    onError: failure => {
      const found = isApiFailure(failure) ? readBlockedDelete(failure.data) : undefined
      if (!found) return showRefusalToast(failure, { title: t('phoneNumbers.detail.toast.deleteFailed') })
      setBlocked({ isOpen: true, ...found })
      onClose()
    },
  })
  const closeBlocked = () => setBlocked({ ...blocked, isOpen: false })
  return (
    <>
      <ConfirmDialog
        open={open}
        isDestructive
        title={t('phoneNumbers.detail.deleteTitle')}
        message={t('phoneNumbers.detail.deleteConfirmation')}
        confirmLabel={t('phoneNumbers.detail.deleteButton')}
        cancelLabel={t('phoneNumbers.edit.cancel')}
        isLoading={deletion.isPending}
        onConfirm={() =>
          deletion.mutate(undefined, {
            onSuccess: () => {
              onClose()
              navigate(AppRoute.PHONE_NUMBERS)
            },
          })
        }
        onClose={onClose}
      />
      <ModalDialog
        open={blocked.isOpen}
        size="sm"
        role="alertdialog"
        title={t('phoneNumbers.detail.deleteBlockedTitle')}
        description={blocked.detail ?? t('phoneNumbers.detail.deleteBlockedDescription')}
        finalFocusEl={() => buttonRef.current}
        onClose={closeBlocked}
        footer={
          <VantriButton onClick={closeBlocked}>{t('phoneNumbers.detail.deleteBlockedClose')}</VantriButton>
        }
      >
        <ul className={styles.blockers}>
          {blocked.blockers.map((blocker, index) => (
            <li key={`${blocker.kind} ${blocker.resource_id ?? index}`}>
              <strong>{blocker.label}</strong>: <Blocker blocker={blocker} />
            </li>
          ))}
        </ul>
      </ModalDialog>
    </>
  )
}

function Blocker({ blocker }: { blocker: DeleteBlocker }) {
  const page = findBlockerPage(blocker)
  return page ? <Link to={page}>{blocker.name}</Link> : blocker.name
}
