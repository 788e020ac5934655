import { useMutation } from '@tanstack/react-query'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { updateCachedRecord } from '@/core/cache/saved-record'
import { AppRoute } from '@/core/page/app-route'
import type { PhoneNumberRecord } from '@/core/service/phone-numbers'
import { isStaffOrSuperuser, isSuperuser } from '@/core/session/roles'
import { useHasRole } from '@/core/session/use-has-role'
import { useUserSession } from '@/core/session/use-user-session'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { AlertBanner } from '@/ui/text/alert-banner'
import { EditPhoneNumberDialog } from '../forms/edit-number-dialog'
import { Badge, PhoneNumberStatusBadge } from '../number-badges'
import { formatPhoneNumberNationalIfUs } from '../number-formats'
import {
  phoneNumberWithDiagnosticsQuery,
  resavePhoneNumber,
  restoreDeletedPhoneNumber,
} from '../number-queries'
import { DeletePhoneNumberDialogs } from './delete-number-dialogs'
import styles from './number-details.module.css'
import {
  DiagnosticsSection,
  PhoneNumberCarriersSection,
  PhoneNumberEmergencySection,
  PhoneNumberGeneralSection,
  PhoneNumberMetricsLinkSection,
  PhoneNumberRoutingSection,
  PhoneNumberTextingSection,
  PhoneNumberTimestampsSection,
} from './number-sections'

export function PhoneNumberDetails({ record }: { record: PhoneNumberRecord }) {
  const { t } = useTranslation()
  const isStaff = useUserSession(session => Boolean(session.userRoles?.is_staff))
  const isInternal = useUserSession(session => isStaffOrSuperuser(session.userRoles))
  const section = { record, isInternal }
  return (
    <article className={styles.page} aria-label={formatPhoneNumberNationalIfUs(record.number)}>
      <Link to={AppRoute.PHONE_NUMBERS} className={styles.back}>
        ← {t('phoneNumbers.detail.backToList')}
      </Link>
      <header className={styles.header}>
        <h2>{formatPhoneNumberNationalIfUs(record.number)}</h2>
        {record.status?.display && <PhoneNumberStatusBadge status={record.status} />}
        {/* If the status is already "Deleted", this badge would repeat it. */}
        {record.deleted_at && record.status?.display !== 'Deleted' && (
          <Badge color="red">{t('phoneNumbers.detail.deleted')}</Badge>
        )}
        <Actions record={record} isInternal={isInternal} />
      </header>
      {isStaff &&
        record.warnings?.map(({ title, detail }) => (
          <AlertBanner key={`${title} ${detail}`}>
            <strong>{title}</strong>
            <br />
            {detail}
          </AlertBanner>
        ))}
      <div className={styles.columns}>
        <div className={styles.column}>
          <PhoneNumberGeneralSection {...section} />
          <PhoneNumberRoutingSection {...section} />
          {isInternal && <PhoneNumberCarriersSection {...section} />}
        </div>
        <div className={styles.column}>
          <PhoneNumberTextingSection {...section} />
          {isStaff && Boolean(record.telnyx_sms_diagnostics?.length) && (
            <DiagnosticsSection record={record} />
          )}
          <PhoneNumberEmergencySection {...section} />
          {isInternal && <PhoneNumberMetricsLinkSection {...section} />}
          {isInternal && <PhoneNumberTimestampsSection {...section} />}
        </div>
      </div>
    </article>
  )
}

interface ActionsProps {
  record: PhoneNumberRecord
  isInternal: boolean
}

/** The buttons for a number. A deleted number can only be restored. */
function Actions({ record, isInternal }: ActionsProps) {
  const { t } = useTranslation()
  const isDeleted = Boolean(record.deleted_at)
  const canEdit = useHasRole()('admin')
  const canResave = useUserSession(session => isSuperuser(session.userRoles))
  const [isEditing, setIsEditing] = useState(false)
  const [isDeleting, setIsDeleting] = useState(false)
  const deleteButton = useRef<HTMLButtonElement>(null)
  const actions = useRef<HTMLDivElement>(null)
  // Deleting or restoring the number replaces the buttons. If the focus was lost with them, the first new one gets it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the effect must run when the buttons change
  useEffect(() => {
    if (document.activeElement === document.body) actions.current?.querySelector('button')?.focus()
  }, [isDeleted])

  const restoration = useMutation({
    mutationFn: () => restoreDeletedPhoneNumber(record.id),
    onSuccess: async restored => {
      await updateCachedRecord(phoneNumberWithDiagnosticsQuery(record.id).queryKey, {
        deleted_at: null,
        ...restored,
      })
      showSuccessToast({ message: t('phoneNumbers.detail.toast.restoreSuccess') })
    },
    onError: failure => showApiErrorToast(failure, { title: t('phoneNumbers.detail.toast.restoreFailed') }),
  })
  const resaving = useMutation({
    mutationFn: () => resavePhoneNumber(record.id),
    onSuccess: () => showSuccessToast({ message: t('phoneNumbers.detail.toast.noopSaveSuccess') }),
    onError: failure => showApiErrorToast(failure, { title: t('phoneNumbers.detail.toast.noopSaveFailed') }),
  })
  return (
    <div ref={actions} className={styles.actions}>
      {canEdit && isDeleted && (
        <VantriButton isLoading={restoration.isPending} onClick={() => restoration.mutate()}>
          {t('phoneNumbers.detail.restoreButton')}
        </VantriButton>
      )}
      {canEdit && !isDeleted && (
        <>
          <VantriButton onClick={() => setIsEditing(true)}>
            {t('phoneNumbers.detail.editButton')}
          </VantriButton>
          <VantriButton
            ref={deleteButton}
            variant={ButtonVariant.Destructive_100}
            onClick={() => setIsDeleting(true)}
          >
            {t('phoneNumbers.detail.deleteButton')}
          </VantriButton>
        </>
      )}
      {canResave && !isDeleted && (
        <VantriButton
          variant={ButtonVariant.Default_100}
          isLoading={resaving.isPending}
          onClick={() => resaving.mutate()}
        >
          {t('phoneNumbers.detail.noopSaveButton')}
        </VantriButton>
      )}
      <EditPhoneNumberDialog
        record={record}
        isInternal={isInternal}
        open={isEditing}
        onClose={() => setIsEditing(false)}
      />
      <DeletePhoneNumberDialogs
        numberId={record.id}
        open={isDeleting}
        onClose={() => setIsDeleting(false)}
        buttonRef={deleteButton}
      />
    </div>
  )
}
